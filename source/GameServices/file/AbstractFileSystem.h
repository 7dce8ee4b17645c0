#pragma once

#include "Foundation/FileStream.h"
#include "GameServices/di/Service.h"
#include "GameServices/file/FileSystem.h"
#include "GameServices/log/Logger.h"
#include "GameServices/util/TimerThread.h"

namespace gs::file {

// Works on real files. Subclasses tell how large the storage is.
class AbstractFileSystem : public di::Service, public FileSystem {
public:
    // The buffer of each file that is opened, in bytes.
    static constexpr size_t BUFFER_SIZE = FileStream::bufferSize;

    bool Enabled() const override { return enabled; }
    void SetEnabled(bool value) override { enabled = value; }
    std::string RootDir() const override { return rootDir; }
    void SetRootDir(const std::string &directory) override;

    bool Exists(std::string_view path) const override;
    OptionalText ReadAllText(std::string_view path) override;
    std::optional<Bytes> ReadAllBytes(std::string_view path) override;
    bool WriteAllBytes(std::string_view path, ByteView bytes) override;
    void Copy(std::string_view srcPath, std::string_view dstPath, bool overwrite) override;
    void Move(std::string_view srcPath, std::string_view dstPath, bool overwrite) override;
    std::unique_ptr<Stream> OpenRead(std::string_view path, bool useAsync, bool throwErrors) override;
    std::unique_ptr<Stream> OpenWrite(std::string_view path, bool useAsync, bool throwErrors) override;

    void Delete(std::string_view path) override;
    void Read(std::string_view path) override;
    void Write(std::string_view path, std::shared_ptr<const Bytes> buffer) override;

protected:
    // Finishes the reads and writes that have begun.
    void OnDispose() override { worker.Stop(); }

private:
    std::filesystem::path ResolvePath(std::string_view path) const;
    // Calls the operation unless the file system is off. An exception is logged with the message; then the result is
    // empty.
    template <typename F, typename... Paths>
    auto Attempt(F operation, std::string_view message, const Paths &...paths) const;
    // If the file system is off, raises the event and returns false.
    bool RequireEnabled(const Event &failure, std::string_view path) const;
    // Must be called in a catch block, as it reports the current exception.
    void Fail(const Event &failure, std::string_view message, std::string_view path) const;
    void FinishRead(Stream &file, const std::string &path) const;
    void FinishWrite(Stream &file, const std::string &path, const std::shared_ptr<const Bytes> &buffer) const;

    const log::DefaultLogger logger = LoggerFactory::GetLogger<AbstractFileSystem>();
    std::string rootDir;
    std::atomic<bool> enabled = true;
    util::TimerThread worker;
};

}
