#include "GameServices/configurationv2/ConfigCache.h"

#include "Foundation/Describe.h"
#include "GameServices/APIError.h"
#include "GameServices/log/Logger.h"

namespace gs::configurationv2 {

static const log::DefaultLogger memoryCacheLogger("gs.configurationv2.MemoryConfigCache");

void FileSystemConfigCache::Describe(TypeDescription<FileSystemConfigCache> type) {
    type.Constructor<file::FileSystem &>();
}
DESCRIBED_TYPE(FileSystemConfigCache, "gs.configurationv2.FileSystemConfigCache")

std::shared_ptr<Stream> MemoryConfigCache::OpenRead(const std::string &name, bool) {
    memoryCacheLogger.Debug("OpenRead({0}), size={1}", name, Stored(name)->size());
    return std::make_shared<ViewStream>(Stored(name));
}

std::shared_ptr<Stream> MemoryConfigCache::OpenWrite(const std::string &name, bool) {
    Delete(name);
    return std::make_shared<MemoryStream>();
}

void MemoryConfigCache::CloseWrite(const std::string &name, Stream &stream) {
    auto *memory = dynamic_cast<MemoryStream *>(&stream);
    if (!memory)
        throw APIError("Stream must be a valid MemoryStream");
    cache[name] = std::make_shared<const Bytes>(memory->TakeContent());
    memoryCacheLogger.Debug("CloseWrite({0}), size={1}", name, Stored(name)->size());
}

OptionalText MemoryConfigCache::ReadAllText(const std::string &name) {
    return std::string(ByteView(*Stored(name)).Text());
}

void MemoryConfigCache::Copy(const std::string &src, const std::string &dest, bool overwrite) {
    const std::shared_ptr<const Bytes> content = Stored(src);
    if (Exists(dest) && !overwrite)
        throw APIError("Cannot overwrite {0} with {1}", dest, src);
    cache[dest] = content;
}

void MemoryConfigCache::Move(const std::string &src, const std::string &dest, bool overwrite) {
    Copy(src, dest, overwrite);
    if (src != dest)
        Delete(src);
}

const std::shared_ptr<const Bytes> &MemoryConfigCache::Stored(const std::string &name) const {
    const auto found = cache.find(name);
    if (found == cache.end())
        throw APIError("{0} not found!", name);
    return found->second;
}

void MemoryConfigCache::Describe(TypeDescription<MemoryConfigCache>) {}
DESCRIBED_TYPE(MemoryConfigCache, "gs.configurationv2.MemoryConfigCache")

}
