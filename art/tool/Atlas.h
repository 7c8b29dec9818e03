#pragma once
#include <string>
#include <vector>

struct Frame {
  std::string file;            // its picture, already drawn
  int width = 0, height = 0;   // in pixels
  int page = 0, x = 0, y = 0;  // its place, set by layOut
};

struct Page {
  int width = 0, height = 0;
};

// Gives every frame a place, and returns the pages that this takes.
std::vector<Page> layOut(std::vector<Frame>& frames);

// Draws the frames of one page into a file. Their edges are repeated outwards, so that a scaled
// frame shows nothing of its neighbours.
void drawPage(const std::vector<Frame>& frames, int page, Page size, const std::string& file);
