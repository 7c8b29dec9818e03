#pragma once

class Node;

// What a dialog is made of tells what it is about: machines steel, letters, orders and logs card,
// legions canvas, shops wood.
enum class Material { Steel, Card, Canvas, Wood };

// Gives the steel grounds, borders and rows below the node the look of another material.
void setMaterial(Node& node, Material material);
