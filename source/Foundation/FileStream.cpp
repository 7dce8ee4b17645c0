/*
 * Reads or writes a file through one buffer, at a position that the object keeps itself. The
 * constructor opens the file, registers it in a table shared by the process, and only then empties
 * it for writing. A reader refills the buffer when the position leaves it; a writer collects bytes
 * there until Flush. Close flushes, then gives up registration and descriptor, even if the flush
 * fails.
 */
#include "Foundation/FileStream.h"

#include <cerrno>
#include <fcntl.h>
#include <map>
#include <mutex>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

namespace Foundation {

namespace {

// The system lets any number of writers into one file, so the streams of this program keep each other out.
class OpenFiles {
public:
    using Identity = std::pair<uint64_t, uint64_t>;

    static OpenFiles &Shared() {
        static OpenFiles files;
        return files;
    }

    bool TryEnter(Identity identity, FileMode mode) {
        const std::scoped_lock lock(mutex);
        Use &use = uses.try_emplace(identity, Use{mode, 0}).first->second;
        if (use.count > 0 && (use.mode == FileMode::Write || mode == FileMode::Write))
            return false;
        ++use.count;
        return true;
    }

    void Leave(Identity identity) {
        const std::scoped_lock lock(mutex);
        // If the entry stayed, try_emplace would keep its old mode: a writer coming after a reader
        // would count as a reader, and let other readers in.
        if (--uses.at(identity).count == 0)
            uses.erase(identity);
    }

private:
    struct Use {
        FileMode mode;
        int count;
    };

    std::mutex mutex;
    std::map<Identity, Use> uses;
};

}

FileStream::FileStream(std::filesystem::path path, FileMode mode) : file(std::move(path)), mode(mode) {
    try {
        // Without O_TRUNC, since a writer that is refused below must not have emptied a file in
        // use.
        descriptor = open(file.c_str(), (mode == FileMode::Read ? O_RDONLY : O_WRONLY | O_CREAT) | O_CLOEXEC, 0666);
        struct stat status{};
        if (descriptor < 0 || fstat(descriptor, &status) != 0)
            Fail("open");
        if (S_ISDIR(status.st_mode))
            throw FileError("Cannot open " + file.string() + ": it is a directory");
        if (!OpenFiles::Shared().TryEnter({status.st_dev, status.st_ino}, mode))
            throw SharingViolationError("Sharing violation on path " + file.string());
        // Set only once TryEnter has succeeded, so that Release never takes back another stream's
        // entry.
        identity = {status.st_dev, status.st_ino};
        if (mode == FileMode::Write && status.st_size > 0)
            SetLength(0);
    } catch (...) {
        Release();
        throw;
    }
}

FileStream::~FileStream() {
    try {
        FileStream::Close();
    } catch (const FileError &) {
    }
}

size_t FileStream::Read(std::span<uint8_t> target) {
    if (!CanRead())
        throw InvalidOperationError("The stream cannot be read");
    size_t count = 0;
    if (position < bufferStart || position >= bufferStart + buffer.size()) {
        if (target.size() >= bufferSize) {
            count = ReadAtPosition(target);
            position += count;
            return count;
        }
        std::array<uint8_t, bufferSize> block;
        buffer.assign(block.begin(), block.begin() + ReadAtPosition(block));
        bufferStart = position;
    }
    // This can be less than asked before the file ends: with bufferStart 0, 4096 bytes held and
    // position 4000, a read of 200 returns 96.
    count = std::min(target.size(), bufferStart + buffer.size() - position);
    std::copy_n(buffer.begin() + (position - bufferStart), count, target.begin());
    position += count;
    return count;
}

void FileStream::Write(ByteView bytes) {
    if (!CanWrite())
        Stream::Write(bytes);
    // With 4000 bytes held, 200 more would make 4200, so the 4000 are written first. A block of
    // bufferSize or more thus finds the buffer empty, and can bypass it without overtaking older
    // bytes.
    if (buffer.size() + bytes.size() > bufferSize)
        Flush();
    if (buffer.empty())
        bufferStart = position;
    if (bytes.size() >= bufferSize)
        WriteAt(position, bytes);
    else
        buffer.insert(buffer.end(), bytes.begin(), bytes.end());
    position += bytes.size();
}

size_t FileStream::Length() const {
    struct stat status{};
    if (fstat(descriptor, &status) != 0)
        Fail("measure");
    // Held bytes may overlap the file: with 100 on the disk, 20 held from 10 on leave the length
    // at 100, but 20 held from 100 on make it 120.
    const bool holdsBytesBack = mode == FileMode::Write && !buffer.empty();
    return std::max(size_t(status.st_size), holdsBytesBack ? bufferStart + buffer.size() : 0);
}

void FileStream::SetLength(size_t length) {
    if (!CanWrite())
        Stream::SetLength(length);
    Flush();
    if (ftruncate(descriptor, off_t(length)) != 0)
        Fail("resize");
    position = std::min(position, length);
}

void FileStream::SetPosition(size_t value) {
    // A writer's held bytes must end at the position, so they go out before it moves. A reader
    // keeps its buffer.
    Flush();
    position = value;
}

void FileStream::Flush() {
    if (!CanWrite())
        return;
    WriteAt(bufferStart, buffer);
    // Not reached if writing throws, so the bytes are still held then.
    buffer.clear();
}

void FileStream::Close() {
    try {
        Flush();
    } catch (...) {
        Release();
        throw;
    }
    if (!Release())
        Fail("close");
}

void FileStream::Fail(const char *action) const {
    const std::error_code error(errno, std::generic_category());
    throw FileError("Cannot " + std::string(action) + " " + file.string() + ": " + error.message());
}

size_t FileStream::ReadAtPosition(std::span<uint8_t> target) {
    while (true) {
        if (const ssize_t count = pread(descriptor, target.data(), target.size(), off_t(position)); count >= 0)
            return size_t(count);
        if (errno != EINTR)
            Fail("read");
    }
}

void FileStream::WriteAt(size_t place, ByteView bytes) {
    for (size_t done = 0; done < bytes.size();) {
        const ssize_t count = pwrite(descriptor, bytes.data() + done, bytes.size() - done, off_t(place + done));
        if (count >= 0)
            done += size_t(count);
        else if (errno != EINTR)
            Fail("write");
    }
}

// Clears both members as it gives them up, so a repeated call does nothing and returns true.
// Closing comes last, which leaves its errno for Fail.
bool FileStream::Release() {
    if (identity)
        OpenFiles::Shared().Leave(*std::exchange(identity, std::nullopt));
    return descriptor < 0 || close(std::exchange(descriptor, -1)) == 0;
}

}
