#pragma once

#include <filesystem>
#include <optional>

struct SDL_Renderer;
struct SDL_Surface;
struct SDL_Texture;

// The image in a file; null if it can't be read. Where files come over the network there is none
// at first: the screen is drawn anew once it has arrived.
std::optional<SDL_Texture*> readImage(SDL_Renderer* renderer, const std::filesystem::path& file);

// Whether one that was asked for is still on its way.
bool imagesAreComing();

// Whether the last frame lacks some, and nothing has come for seconds: the line isn't slow but
// dead.
bool imagesAreStuck();

void beginFrame();  // called before a frame reads what it shows

// What all images together may take before those go that aren't shown.
size_t imageMemory();

// The file's ending chooses PNG or JPEG. False if it can't be written.
bool saveImage(SDL_Surface* image, const std::filesystem::path& file);
