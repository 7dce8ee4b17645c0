#pragma once

#include "GameServices/zip/ZipEntry.h"
#include "GameServices/zip/ZipException.h"

#include <filesystem>
#include <unordered_map>

namespace gs::zip {

class ZipEntryReader;

enum class SeekOrigin { Begin, Current, End };

// Reads a ZIP archive: choose an entry, then read this stream, which gives that entry's content and then ends.
//
//     ZipInputStream archive(file);
//     if (archive.GetEntry("shop"))
//         content = archive.ReadToEnd();
//
// It takes stored and deflated entries and ZIP64, on one disk and without encryption. All else, and any damage, throws
// a ZipException; a name that stands twice throws a DuplicateKeyError.
class ZipInputStream final : public Stream {
public:
    // The stream must be able to seek. It is closed with this one, unless it is to be left open.
    explicit ZipInputStream(std::shared_ptr<Stream> stream, bool leaveOpen = false);
    explicit ZipInputStream(const std::filesystem::path &fileName);
    ~ZipInputStream() override;

    // In the order of the archive.
    const std::vector<std::string> &EntryNames() const { return entryNames; }
    // GetEntry and GetNextEntry choose the entry to read. Their result is valid until the next choice; null if there is
    // no such entry.
    const ZipEntry *GetEntry(std::string_view name);
    // Chooses the first entry that begins at the archive's current position or after it.
    const ZipEntry *GetNextEntry();

    using Stream::Read;
    size_t Read(std::span<uint8_t> target) override;
    void Close() override;

    // CanSeek, Length and Position are about the archive, not the entry. But setting the position to 0 also starts the
    // entry again.
    bool CanSeek() const override { return inputStream->CanSeek(); }
    size_t Length() const override { return inputStream->Length(); }
    size_t Position() const override { return inputStream->Position(); }
    void SetPosition(size_t position) override;
    // Returns the new position.
    size_t Seek(int64_t offset, SeekOrigin origin);
    Stream &InputStream() const { return *inputStream; }
    Stream &ReadStream() const { return *inputStream; }

    using Stream::Write;
    void Write(ByteView) override { throw InvalidOperationError("Write"); }
    void Flush() override { throw InvalidOperationError("Flush"); }

    std::string ToString() const;

    // Callers may set these two, but it changes nothing: the reader sizes its buffers by the entry, and names that are
    // not UTF-8 have been decoded when the constructor returns.
    int32_t CodecBufferSize = 0;
    std::string ProvisionalAlternateEncoding = "IBM437";

private:
    ZipInputStream(std::shared_ptr<Stream> stream, bool leaveOpen, std::string name);
    void IndexDirectory(uint64_t count);
    const ZipEntry *Choose(std::optional<ZipEntry> entry);

    const std::shared_ptr<Stream> inputStream;
    const std::string name;
    const bool leaveUnderlyingStreamOpen;
    bool closed = false;

    std::vector<std::string> entryNames;
    // The position of each entry's record in the directory.
    std::unordered_map<std::string, size_t> entryOffsets;

    std::optional<ZipEntry> currentEntry;
    // Created when the entry is first read.
    std::unique_ptr<ZipEntryReader> reader;
    // The position after the entry: after its content, or after its directory record if GetEntry chose it.
    size_t endOfEntry = 0;
    // Whether GetNextEntry has to search for the next local header: at first, and after GetEntry or SetPosition.
    bool findRequired = true;
};

}
