#include "server/storage/Compression.h"

#include <zstd.h>

#include <memory>
#include <stdexcept>

#include "server/upgrade/EarlierVersions.h"

std::string compress(std::string_view json) {
  // Kept, since creating one takes longer than compressing.
  thread_local const std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> context(ZSTD_createCCtx(),
                                                                                  ZSTD_freeCCtx);
  std::string compressed(ZSTD_compressBound(json.size()), '\0');
  const size_t size = ZSTD_compressCCtx(context.get(), compressed.data(), compressed.size(),
                                        json.data(), json.size(), ZSTD_CLEVEL_DEFAULT);
  if (ZSTD_isError(size)) throw std::runtime_error(ZSTD_getErrorName(size));
  compressed.resize(size);
  return compressed;
}

std::string decompress(std::string stored) {
  if (isUncompressed(stored)) return stored;
  const auto size = ZSTD_getFrameContentSize(stored.data(), stored.size());
  if (size == ZSTD_CONTENTSIZE_ERROR || size == ZSTD_CONTENTSIZE_UNKNOWN) {
    throw std::runtime_error("compressed data is damaged");
  }
  std::string json(size, '\0');
  if (ZSTD_decompress(json.data(), json.size(), stored.data(), stored.size()) != size) {
    throw std::runtime_error("compressed data is damaged");
  }
  return json;
}
