#include "server/storage/Packing.h"

#include <zstd.h>

#include <memory>
#include <stdexcept>

#include "server/upgrade/EarlierVersions.h"

std::string pack(std::string_view json) {
  // A new one each time takes longer than the packing.
  thread_local const std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> context(ZSTD_createCCtx(),
                                                                                  ZSTD_freeCCtx);
  std::string packed(ZSTD_compressBound(json.size()), '\0');
  const size_t size = ZSTD_compressCCtx(context.get(), packed.data(), packed.size(), json.data(),
                                        json.size(), ZSTD_CLEVEL_DEFAULT);
  if (ZSTD_isError(size)) throw std::runtime_error(ZSTD_getErrorName(size));
  packed.resize(size);
  return packed;
}

std::string unpack(std::string stored) {
  if (isUncompressed(stored)) return stored;
  const auto size = ZSTD_getFrameContentSize(stored.data(), stored.size());
  if (size == ZSTD_CONTENTSIZE_ERROR || size == ZSTD_CONTENTSIZE_UNKNOWN) {
    throw std::runtime_error("what was packed can't be read");
  }
  std::string json(size, '\0');
  if (ZSTD_decompress(json.data(), json.size(), stored.data(), stored.size()) != size) {
    throw std::runtime_error("what was packed can't be read");
  }
  return json;
}
