#include "service/EmbeddedDoor.h"

#include <stdexcept>

std::unique_ptr<Door> openEmbeddedDoor(const Tables&, EmbeddedSettings) {
  throw std::runtime_error("A page plays on the server that it came from");
}
