#pragma once

#include "CommonSdk/Utils/SharedSignal.h"
#include "Foundation/Streams.h"
#include "GameServices/OptionalText.h"

#include <filesystem>

namespace gs::file {

struct FileEventArgs {
    // As the caller gave it.
    std::string Path;
    // May be none.
    std::shared_ptr<const Bytes> Buffer;
    int64_t Size = 0;
    std::exception_ptr Error;
};

// The client's access to the device's storage. Paths that are not rooted lie below the root directory. What fails is
// logged and answered with false, none or a failure event; so is everything while it is switched off.
class FileSystem {
public:
    using Event = Kelvane::CommonSdk::SharedSignal<FileSystem, const FileEventArgs &>;

    virtual ~FileSystem() = default;

    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool enabled) = 0;
    virtual std::string RootDir() const = 0;
    // It is made if need be.
    virtual void SetRootDir(const std::string &directory) = 0;
    // In bytes. Any thread may ask.
    virtual int64_t Size() const = 0;
    virtual int64_t SpaceAvailable() const = 0;

    virtual bool Exists(std::string_view path) const = 0;
    virtual OptionalText ReadAllText(std::string_view path) = 0;
    virtual std::optional<Bytes> ReadAllBytes(std::string_view path) = 0;
    virtual bool WriteAllBytes(std::string_view path, ByteView bytes) = 0;
    virtual void Copy(std::string_view srcPath, std::string_view dstPath, bool overwrite) = 0;
    virtual void Move(std::string_view srcPath, std::string_view dstPath, bool overwrite) = 0;
    // With throwErrors a FileError reaches the caller. Files are read and written alike whatever useAsync says.
    virtual std::unique_ptr<Stream> OpenRead(std::string_view path, bool useAsync, bool throwErrors) = 0;
    virtual std::unique_ptr<Stream> OpenWrite(std::string_view path, bool useAsync, bool throwErrors) = 0;

    // Answers within the call. A file that is not there counts as deleted.
    virtual void Delete(std::string_view path) = 0;
    Event FileDeleteSuccess;
    Event FileDeleteFailure;

    // These answer on another thread, unless they fail at the start. Reading a file that is not there gives no event.
    virtual void Read(std::string_view path) = 0;
    Event FileReadSuccess;
    Event FileReadFailure;
    virtual void Write(std::string_view path, std::shared_ptr<const Bytes> buffer) = 0;
    Event FileWriteSuccess;
    Event FileWriteFailure;

protected:
    static void Raise(const Event &event, const FileEventArgs &args) { event.Raise(args); }
};

}
