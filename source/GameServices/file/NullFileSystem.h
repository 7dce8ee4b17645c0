/*
 * Offers the file system interface where there is no storage: queries answer off, empty or zero,
 * and operations return without doing anything.
 */
#pragma once

#include "Foundation/Types.h"
#include "GameServices/file/FileSystem.h"

namespace gs::file {

// For platforms without files. It raises no events.
class NullFileSystem : public FileSystem {
public:
    static void Describe(TypeDescription<NullFileSystem> type);

    bool Enabled() const override { return false; }
    // The value is dropped, so Enabled still returns false after SetEnabled(true).
    void SetEnabled(bool) override {}
    std::string RootDir() const override { return {}; }
    void SetRootDir(const std::string &) override {}
    int64_t Size() const override { return 0; }
    int64_t SpaceAvailable() const override { return 0; }

    bool Exists(std::string_view) const override { return false; }
    OptionalText ReadAllText(std::string_view) override { return {}; }
    std::optional<Bytes> ReadAllBytes(std::string_view) override { return {}; }
    bool WriteAllBytes(std::string_view, ByteView) override { return false; }
    void Copy(std::string_view, std::string_view, bool) override {}
    void Move(std::string_view, std::string_view, bool) override {}
    // Returns null even with throwErrors, so callers must check the pointer and can't rely on an
    // exception.
    std::unique_ptr<Stream> OpenRead(std::string_view, bool, bool) override { return nullptr; }
    std::unique_ptr<Stream> OpenWrite(std::string_view, bool, bool) override { return nullptr; }
    void Delete(std::string_view) override {}
    void Read(std::string_view) override {}
    // The buffer is dropped without a report, so no caller may wait for an event before going on.
    void Write(std::string_view, std::shared_ptr<const Bytes>) override {}
};

}
