#pragma once
#include "model/Model.h"

// Things that stand about in landscapes and towns. Measures are metres.

// Scattered over a ball, in the current material.
void addLeaves(Model& m, Vector middle, Vector radius, float size, int count, int seed);
void addTree(Model& m, Vector foot, float height, int seed);
void addFir(Model& m, Vector foot, float height, int seed, bool isSnowy = false);
void addPalm(Model& m, Vector foot, float height, int seed);
void addBush(Model& m, Vector foot, float size, int seed);
void addRock(Model& m, Vector foot, float size, int seed, Colour colour = {118, 112, 102});
void addHangar(Model& m, Vector foot, Vector size, float turn, Colour colour);
void addChimney(Model& m, Vector foot, float height, float radius);
void addTank(Model& m, Vector foot, Vector size);  // for fuel
void addSandbags(Model& m, Vector from, Vector to, int rows);
void addCrates(Model& m, Vector foot, int seed);
void addDrums(Model& m, Vector foot, int count, int seed);
void addTent(Model& m, Vector foot, float length, float turn);
void addWatchtower(Model& m, Vector foot, float height, float turn);
void addLampPost(Model& m, Vector foot, float height);
void addFlag(Model& m, Vector foot, float height, Colour cloth);
void addTruck(Model& m, Vector foot, float turn, Colour colour);
void addFence(Model& m, Vector from, Vector to);
void addHedgehog(Model& m, Vector foot, float size, float turn);  // steel obstacle
void addCrane(Model& m, Vector foot, float height, float turn);
void addSign(Model& m, Vector foot, float turn);
void addPlane(Model& m, Vector where, float turn, Colour colour);
void addBridge(Model& m, Vector from, Vector to, float width);
void addWagon(Model& m, Vector foot, float turn, Colour colour);
void addShip(Model& m, Vector foot, float length, float turn);
void addDeadTree(Model& m, Vector foot, float height, int seed);
