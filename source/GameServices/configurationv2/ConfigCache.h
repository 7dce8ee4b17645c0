#pragma once

#include "GameServices/file/FileSystem.h"

#include "Foundation/Types.h"

#include <map>

namespace gs::configurationv2 {

// Where the archives and overrides of the configuration are kept: bytes by name, without folders.
class ConfigCache {
public:
    virtual ~ConfigCache() = default;

    // Without throwErrors, a failure may return null.
    virtual std::shared_ptr<Stream> OpenRead(const std::string &name, bool throwErrors = false) = 0;
    // The content is complete once the stream has been passed to CloseWrite.
    virtual std::shared_ptr<Stream> OpenWrite(const std::string &name, bool throwErrors = false) = 0;
    virtual void CloseWrite(const std::string &name, Stream &stream) = 0;
    virtual OptionalText ReadAllText(const std::string &name) = 0;
    virtual void Copy(const std::string &src, const std::string &dest, bool overwrite = false) = 0;
    virtual void Move(const std::string &src, const std::string &dest, bool overwrite = false) = 0;
    virtual void Delete(const std::string &name) = 0;
    virtual bool Exists(const std::string &name) const = 0;
};

// Stores each name as a file in the root folder. Opening a file that is still being written throws a
// SharingViolationError.
class FileSystemConfigCache final : public ConfigCache {
public:
    explicit FileSystemConfigCache(file::FileSystem &fs) : fs(fs) {}

    std::shared_ptr<Stream> OpenRead(const std::string &name, bool throwErrors = false) override {
        return fs.OpenRead(name, false, throwErrors);
    }
    std::shared_ptr<Stream> OpenWrite(const std::string &name, bool throwErrors = false) override {
        return fs.OpenWrite(name, true, throwErrors);
    }
    void CloseWrite(const std::string &, Stream &stream) override { stream.Close(); }
    OptionalText ReadAllText(const std::string &name) override { return fs.ReadAllText(name); }
    void Copy(const std::string &src, const std::string &dest, bool overwrite = false) override {
        fs.Copy(src, dest, overwrite);
    }
    void Move(const std::string &src, const std::string &dest, bool overwrite = false) override {
        fs.Move(src, dest, overwrite);
    }
    void Delete(const std::string &name) override { fs.Delete(name); }
    bool Exists(const std::string &name) const override { return fs.Exists(name); }

    static void Describe(TypeDescription<FileSystemConfigCache> type);

private:
    file::FileSystem &fs;
};

// For platforms without files. Every failure throws an APIError, and a name does not exist while it is being written.
class MemoryConfigCache final : public ConfigCache {
public:
    std::shared_ptr<Stream> OpenRead(const std::string &name, bool throwErrors = false) override;
    std::shared_ptr<Stream> OpenWrite(const std::string &name, bool throwErrors = false) override;
    void CloseWrite(const std::string &name, Stream &stream) override;
    OptionalText ReadAllText(const std::string &name) override;
    void Copy(const std::string &src, const std::string &dest, bool overwrite = false) override;
    void Move(const std::string &src, const std::string &dest, bool overwrite = false) override;
    void Delete(const std::string &name) override { cache.erase(name); }
    bool Exists(const std::string &name) const override { return cache.contains(name); }

    static void Describe(TypeDescription<MemoryConfigCache> type);

private:
    const std::shared_ptr<const Bytes> &Stored(const std::string &name) const;

    std::map<std::string, std::shared_ptr<const Bytes>> cache;
};

}
