#pragma once

#include "Foundation/Files.h"
#include "Foundation/Streams.h"

namespace Foundation {

// Thrown if another stream of this program has the file open in a way that excludes the new one.
class SharingViolationError : public FileError {
    using FileError::FileError;
};

enum class FileMode {
    // An existing file, which others may read too.
    Read,
    // A new or emptied file, which nobody else can open until the stream is closed.
    Write,
};

// A file as a stream, through a buffer. Every failure of the disk is a FileError; a writer calls Close() to learn
// whether the last bytes were written.
class FileStream : public Stream {
public:
    static constexpr size_t bufferSize = 4096;

    FileStream(std::filesystem::path file, FileMode mode);
    FileStream(const FileStream &) = delete;
    FileStream &operator=(const FileStream &) = delete;
    ~FileStream() override;

    const std::filesystem::path &Path() const { return file; }

    bool CanRead() const override { return descriptor >= 0 && mode == FileMode::Read; }
    bool CanWrite() const override { return descriptor >= 0 && mode == FileMode::Write; }
    bool CanSeek() const override { return descriptor >= 0; }
    using Stream::Read;
    using Stream::Write;
    size_t Read(std::span<uint8_t> target) override;
    void Write(ByteView bytes) override;
    size_t Length() const override;
    void SetLength(size_t length) override;
    size_t Position() const override { return position; }
    void SetPosition(size_t position) override;
    void Flush() override;
    void Close() override;

private:
    [[noreturn]] void Fail(const char *action) const;
    size_t ReadAtPosition(std::span<uint8_t> target);
    void WriteAt(size_t place, ByteView bytes);
    bool Release();

    std::filesystem::path file;
    FileMode mode;
    int descriptor = -1;
    // The device and node of the file, which are the same under all of its names.
    std::optional<std::pair<uint64_t, uint64_t>> identity;
    size_t position = 0;
    // The file's bytes from bufferStart on: read ahead, or not written yet.
    Bytes buffer;
    size_t bufferStart = 0;
};

}

using namespace Foundation;
