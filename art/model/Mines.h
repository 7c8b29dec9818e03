#pragma once
#include "model/Model.h"

// Mines whose ways out face us, with heaps of ore in that colour.
void addGallery(Model& m, Vector p, Colour ore);  // a timbered way into a hill
void addShaft(Model& m, Vector p, Colour ore);    // a tower with wheels and its engine house
void addPit(Model& m, Vector p, Colour ore);      // ore lies open, a crane loads it
