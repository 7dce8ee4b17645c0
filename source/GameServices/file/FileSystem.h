#pragma once

#include "CommonSdk/Utils/SharedSignal.h"
#include "Foundation/Streams.h"
#include "GameServices/OptionalText.h"

#include <filesystem>

namespace gs::file {

struct FileEventArgs {
    // The path as the caller gave it.
    std::string Path;
    // May be null.
    std::shared_ptr<const Bytes> Buffer;
    int64_t Size = 0;
    std::exception_ptr Error;
};

// The client's access to the device's storage. Relative paths lie below the root directory. Failures are logged, and
// reported by false, null or a failure event. While the file system is switched off, every call fails.
class FileSystem {
public:
    using Event = Kelvane::CommonSdk::SharedSignal<FileSystem, const FileEventArgs &>;

    virtual ~FileSystem() = default;

    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool enabled) = 0;
    virtual std::string RootDir() const = 0;
    // Creates the directory if necessary.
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
    // With throwErrors, a failure is thrown as a FileError. useAsync makes no difference.
    virtual std::unique_ptr<Stream> OpenRead(std::string_view path, bool useAsync, bool throwErrors) = 0;
    virtual std::unique_ptr<Stream> OpenWrite(std::string_view path, bool useAsync, bool throwErrors) = 0;

    // Raises its event within the call. A file that is not there counts as deleted.
    virtual void Delete(std::string_view path) = 0;
    Event FileDeleteSuccess;
    Event FileDeleteFailure;

    // Read and Write raise their events on another thread, unless they fail at once. Reading a missing file raises no
    // event.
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
