/*
 * Gives access to an archive's entries by name or in order. The constructor indexes the directory;
 * GetEntry then jumps to a record from that index, while GetNextEntry walks from one local header
 * to the next. Both end in Choose, and Read creates a ZipEntryReader when the chosen entry's
 * content is first wanted. All of them move the one position of inputStream, which is why
 * endOfEntry and findRequired record how to go on.
 */
#include "GameServices/zip/ZipInputStream.h"

#include "Foundation/FileStream.h"
#include "Foundation/Format.h"
#include "GameServices/zip/ZipEntryReader.h"
#include "GameServices/zip/ZipFormat.h"

namespace gs::zip {

ZipInputStream::ZipInputStream(std::shared_ptr<Stream> stream, bool leaveOpen)
    : ZipInputStream(std::move(stream), leaveOpen, "(stream)") {}

ZipInputStream::ZipInputStream(const std::filesystem::path &fileName)
    : ZipInputStream(std::make_shared<FileStream>(fileName, FileMode::Read), false, fileName.string()) {}

ZipInputStream::ZipInputStream(std::shared_ptr<Stream> stream, bool leaveOpen, std::string name)
    : inputStream(std::move(stream)), name(std::move(name)), leaveUnderlyingStreamOpen(leaveOpen) {
    if (!inputStream || !inputStream->CanRead())
        throw ZipException("The stream must be readable.");
    uint64_t count = 0;
    try {
        count = FindCentralDirectory(*inputStream);
    } catch (const Error &) {
        throw ZipException("Cannot read that as a ZipFile", std::current_exception());
    }
    // Outside the try, so that a bad record or a duplicate name reaches the caller as its own type
    // of error.
    IndexDirectory(count);
    inputStream->SetPosition(0);
}

ZipInputStream::~ZipInputStream() {
    try {
        Close();
    } catch (const Error &) {
        // The archive was only read, so a failure to close it loses nothing.
    }
}

void ZipInputStream::IndexDirectory(uint64_t count) {
    for (; count > 0; --count) {
        const size_t position = inputStream->Position();
        const uint32_t signature = SharedUtilities::ReadSignature(*inputStream);
        if (signature != DirectoryEntry)
            throw BadReadException(Format("Bad signature (0x{0:X8}) at position 0x{1:X8}", signature, position));
        inputStream->SetPosition(position);
        std::optional<ZipEntry> entry = ZipEntry::ReadDirEntry(*inputStream, true);
        if (!entry)
            return;
        // emplace copies the name, so it can still go into the message or be moved into
        // entryNames.
        if (!entryOffsets.emplace(entry->FileName, position).second)
            throw DuplicateKeyError("Duplicate key: " + entry->FileName);
        entryNames.push_back(std::move(entry->FileName));
    }
}

const ZipEntry *ZipInputStream::GetEntry(std::string_view entryName) {
    // Clears the choice first, so that after an unknown name Read returns 0 instead of content
    // from the previous entry.
    Choose(std::nullopt);
    findRequired = true;
    const auto found = entryOffsets.find(std::string(entryName));
    if (found == entryOffsets.end())
        return nullptr;
    inputStream->SetPosition(found->second);
    return Choose(ZipEntry::ReadDirEntry(*inputStream));
}

const ZipEntry *ZipInputStream::GetNextEntry() {
    if (!findRequired)
        inputStream->SetPosition(endOfEntry);
    else if (SharedUtilities::FindSignature(*inputStream, LocalHeader))
        inputStream->SetPosition(inputStream->Position() - 4);
    else
        return Choose(std::nullopt);
    // True after any search, so also after GetEntry or SetPosition, not just for the first entry
    // of the archive.
    const bool isFirst = std::exchange(findRequired, false);
    return Choose(ZipEntry::ReadLocalEntry(*inputStream, isFirst));
}

const ZipEntry *ZipInputStream::Choose(std::optional<ZipEntry> entry) {
    // The reader refers to currentEntry, so it has to go before the entry is replaced.
    reader = nullptr;
    currentEntry = std::move(entry);
    endOfEntry = inputStream->Position();
    return currentEntry ? &*currentEntry : nullptr;
}

size_t ZipInputStream::Read(std::span<uint8_t> target) {
    if (closed)
        throw InvalidOperationError("The stream has been closed.");
    if (!currentEntry)
        return 0;
    if (!reader)
        reader = std::make_unique<ZipEntryReader>(*inputStream, *currentEntry);
    const size_t count = reader->Read(target);
    if (reader->IsAtEnd())
        inputStream->SetPosition(endOfEntry);
    return count;
}

void ZipInputStream::Close() {
    // closed is set before the attempt, so the destructor doesn't try again after a Close that
    // failed.
    if (!std::exchange(closed, true) && !leaveUnderlyingStreamOpen)
        inputStream->Close();
}

void ZipInputStream::SetPosition(size_t position) {
    inputStream->SetPosition(position);
    findRequired = true;
    if (position == 0)
        reader = nullptr;
}

size_t ZipInputStream::Seek(int64_t offset, SeekOrigin origin) {
    const size_t from = origin == SeekOrigin::Begin ? 0 : origin == SeekOrigin::Current ? Position() : Length();
    if (offset < -int64_t(from))
        throw OutOfRangeError("The position lies before the beginning of the archive");
    // The sum wraps as unsigned arithmetic: from 100, an offset of -30 gives 70. The check above
    // lets -100 through and stops -101.
    SetPosition(from + size_t(offset));
    return Position();
}

std::string ZipInputStream::ToString() const {
    return Format("ZipInputStream::{0}(leaveOpen({1})))", name, leaveUnderlyingStreamOpen);
}

}
