/*
 * Offers file access in two styles, both of which do no file work while the system is disabled.
 * The direct methods run through Attempt, which logs an exception and returns an empty result.
 * Delete, Read and Write report through events instead; the latter two open the file during the
 * call and post the transfer to the worker, where FinishRead or FinishWrite raises the outcome.
 * The posted tasks hold a plain pointer to this object, so it must outlive them.
 */
#include "GameServices/file/AbstractFileSystem.h"

#include "Foundation/ByteOrderMark.h"
#include "Foundation/FileStream.h"
#include "GameServices/util/PathUtils.h"

namespace gs::file {

namespace {

constexpr std::string_view readFailure = "Error reading file {0}";
constexpr std::string_view writeFailure = "Error writing file {0}";

}

// A path that begins with a slash is used as it stands, and others are placed under the root
// directory.
std::filesystem::path AbstractFileSystem::ResolvePath(std::string_view path) const {
    return path.starts_with(util::PathUtils::Slash) ? std::string(path)
                                                    : util::PathUtils::CombineFilePath(rootDir, path);
}

// The result type must be void or have a default value, as that value stands for failure: false,
// an empty optional or a null pointer. A disabled system returns the same value, but logs nothing.
template <typename F, typename... Paths>
auto AbstractFileSystem::Attempt(F operation, std::string_view message, const Paths &...paths) const {
    using Result = decltype(operation());
    try {
        return enabled ? operation() : Result();
    } catch (...) {
        logger.Error(message, paths..., std::current_exception());
        return Result();
    }
}

void AbstractFileSystem::SetRootDir(const std::string &directory) {
    rootDir = directory;
    // An error needs no handling here, as writing into the directory will fail, too.
    std::error_code ignored;
    std::filesystem::create_directories(directory, ignored);
}

bool AbstractFileSystem::Exists(std::string_view path) const {
    return Attempt([&] { return is_regular_file(ResolvePath(path)); }, "Error checking if file {0} exists", path);
}

std::optional<Bytes> AbstractFileSystem::ReadAllBytes(std::string_view path) {
    // The optional keeps an empty file, which gives empty bytes, apart from a failed read, which
    // gives no value.
    const auto read = [&] { return std::optional(FileStream(ResolvePath(path), FileMode::Read).ReadToEnd()); };
    return Attempt(read, readFailure, path);
}

OptionalText AbstractFileSystem::ReadAllText(std::string_view path) {
    const std::optional<Bytes> bytes = ReadAllBytes(path);
    if (!bytes)
        return std::nullopt;
    return std::string(WithoutByteOrderMark(ByteView(*bytes).Text()));
}

bool AbstractFileSystem::WriteAllBytes(std::string_view path, ByteView bytes) {
    const auto write = [&] {
        FileStream file(ResolvePath(path), FileMode::Write);
        file.Write(bytes);
        // Closes within the attempt, so that an exception from closing also makes the result
        // false.
        file.Close();
        return true;
    };
    return Attempt(write, writeFailure, path);
}

void AbstractFileSystem::Copy(std::string_view srcPath, std::string_view dstPath, bool overwrite) {
    using Options = std::filesystem::copy_options;
    // Without overwriting, copy_file reports an existing destination as an error, which Attempt
    // logs.
    const Options options = overwrite ? Options::overwrite_existing : Options::none;
    Attempt([&] { copy_file(ResolvePath(srcPath), ResolvePath(dstPath), options); }, "Error copying file {0} to {1}",
            srcPath, dstPath);
}

void AbstractFileSystem::Move(std::string_view srcPath, std::string_view dstPath, bool overwrite) {
    const auto move = [&] {
        // The check is needed because rename replaces an existing file without complaint.
        if (!overwrite && exists(ResolvePath(dstPath)))
            throw FileError("The destination exists");
        rename(ResolvePath(srcPath), ResolvePath(dstPath));
    };
    Attempt(move, "Error moving file {0} to {1}", srcPath, dstPath);
}

std::unique_ptr<Stream> AbstractFileSystem::OpenRead(std::string_view path, bool, bool throwErrors) {
    const auto open = [&] { return std::make_unique<FileStream>(ResolvePath(path), FileMode::Read); };
    // With throwErrors, the exception reaches the caller unlogged. Otherwise, and while the system
    // is disabled, the caller gets a null pointer and must check for it.
    return throwErrors && enabled ? open() : Attempt(open, "Error opening file {0} for read", path);
}

std::unique_ptr<Stream> AbstractFileSystem::OpenWrite(std::string_view path, bool, bool throwErrors) {
    const auto open = [&] { return std::make_unique<FileStream>(ResolvePath(path), FileMode::Write); };
    return throwErrors && enabled ? open() : Attempt(open, "Error opening file {0} for write", path);
}

// Raises the failure event itself, so callers only have to return when this gives false.
bool AbstractFileSystem::RequireEnabled(const Event &failure, std::string_view path) const {
    if (enabled)
        return true;
    Raise(failure, {.Path = std::string(path), .Error = std::make_exception_ptr(Error("FileSystem not enabled"))});
    return false;
}

// Must be called from a catch block, as current_exception is null elsewhere.
void AbstractFileSystem::Fail(const Event &failure, std::string_view message, std::string_view path) const {
    logger.Error(message, path, std::current_exception());
    Raise(failure, {.Path = std::string(path), .Error = std::current_exception()});
}

void AbstractFileSystem::Delete(std::string_view path) {
    if (!RequireEnabled(FileDeleteFailure, path))
        return;
    int64_t size = 0;
    try {
        if (const std::filesystem::path file = ResolvePath(path); is_regular_file(file)) {
            // The size has to be taken before the file is gone. A path without a regular file
            // skips this block, and is reported as a success with size 0.
            size = int64_t(file_size(file));
            remove(file);
        }
    } catch (...) {
        return Raise(FileDeleteFailure, {.Path = std::string(path), .Error = std::current_exception()});
    }
    Raise(FileDeleteSuccess, {.Path = std::string(path), .Size = size});
}

void AbstractFileSystem::Read(std::string_view path) {
    // A path without a regular file ends the call without raising an event.
    if (!RequireEnabled(FileReadFailure, path) || !Exists(path))
        return;
    try {
        const auto file = std::make_shared<FileStream>(ResolvePath(path), FileMode::Read);
        // The task shares ownership of the file, which keeps it open until then, and has its own
        // copy of the path, as the view may not outlive this call.
        worker.Post([this, file, given = std::string(path)] { FinishRead(*file, given); });
    } catch (...) {
        Fail(FileReadFailure, readFailure, path);
    }
}

void AbstractFileSystem::FinishRead(Stream &file, const std::string &path) const {
    const auto buffer = std::make_shared<Bytes>();
    size_t count = 0;
    try {
        buffer->resize(file.Length());
        // A read may bring fewer bytes than asked for, so it is repeated until the buffer is full
        // or nothing comes. If 10 bytes arrive as 6 and 4, count goes to 6 and then 10. An empty
        // file skips the loop and counts as a success.
        for (size_t came = 1; came > 0 && count < buffer->size(); count += came)
            came = file.Read(std::span(*buffer).subspan(count));
        file.Close();
    } catch (...) {
        return Fail(FileReadFailure, readFailure, path);
    }
    if (count == buffer->size())
        return Raise(FileReadSuccess, {path, buffer, int64_t(count)});
    // Reached when the file ended before the length it had at the start.
    logger.Error("Error reading file {0} ({1} of {2} bytes)", path, count, buffer->size());
    Raise(FileReadFailure, {.Path = path, .Error = std::make_exception_ptr(FileError("Read error"))});
}

void AbstractFileSystem::Write(std::string_view path, std::shared_ptr<const Bytes> buffer) {
    if (!RequireEnabled(FileWriteFailure, path))
        return;
    try {
        // Checked within the try block, so that a missing buffer is reported by the failure event
        // like other errors.
        Require(buffer, "buffer");
        // Made absolute first, as a bare file name has an empty parent path, which names no
        // directory to create.
        create_directories(absolute(ResolvePath(path)).parent_path());
        const auto file = std::make_shared<FileStream>(ResolvePath(path), FileMode::Write);
        // The task keeps the buffer alive, but reads it later, so its bytes must not change before
        // the outcome is raised.
        worker.Post([this, file, given = std::string(path), buffer] { FinishWrite(*file, given, buffer); });
    } catch (...) {
        Fail(FileWriteFailure, writeFailure, path);
    }
}

void AbstractFileSystem::FinishWrite(Stream &file, const std::string &path,
                                     const std::shared_ptr<const Bytes> &buffer) const {
    try {
        file.Write(*buffer);
        file.Close();
    } catch (...) {
        return Fail(FileWriteFailure, writeFailure, path);
    }
    // Stands outside the try block, so that an exception from a listener isn't reported as a
    // failed write.
    Raise(FileWriteSuccess, {path, buffer, int64_t(buffer->size())});
}

}
