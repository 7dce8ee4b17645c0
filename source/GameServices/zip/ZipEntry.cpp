#include "GameServices/zip/ZipEntry.h"

#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "GameServices/zip/IBM437.h"
#include "GameServices/zip/ZipFormat.h"

namespace gs::zip {

namespace {

// Reads the numbers of a record one after the other.
class RecordReader {
public:
    explicit RecordReader(ByteView bytes) : bytes(bytes) {}

    uint16_t Short() { return bytes.Read<uint16_t>(std::endian::little); }
    uint32_t Int() { return bytes.Read<uint32_t>(std::endian::little); }
    uint64_t Long() { return bytes.Read<uint64_t>(std::endian::little); }
    Bytes Block(size_t count) { return bytes.ReadBytes(std::min(count, Left())); }
    size_t Left() const { return bytes.Length() - bytes.Position(); }

private:
    ViewStream bytes;
};

// Fields out of range are set to the nearest valid value.
DateTime FromDosTime(uint32_t blob) {
    const auto field = [&](int from, int bits, int least, int most) {
        return std::clamp(int(blob >> from & ((1u << bits) - 1)), least, most);
    };
    const int year = 1980 + field(25, 7, 0, 127);
    const int month = field(21, 4, 1, 12);
    return DateTime(year, month, field(16, 5, 1, DateTime::DaysInMonth(year, month)), field(11, 5, 0, 23),
                    field(5, 6, 0, 59), 2 * field(0, 5, 0, 29), 0, DateTimeKind::Local);
}

std::string ReadText(Stream &archive, size_t length, const ZipEntry &entry) {
    const Bytes bytes = SharedUtilities::ReadBlock(archive, length);
    return entry.UsesUtf8() ? ToUtf8(ToUtf32(ByteView(bytes).Text())) : IBM437::GetString(bytes);
}

// What the local header and the record in the directory have in common.
void ReadCommonFields(RecordReader &record, ZipEntry &entry) {
    entry.VersionNeeded = record.Short();
    entry.BitField = record.Short();
    entry.CompressionMethod = record.Short();
    entry.TimeBlob = record.Int();
    entry.LastModified = FromDosTime(entry.TimeBlob);
    entry.Crc = record.Int();
    entry.CompressedSize = record.Int();
    entry.UncompressedSize = record.Int();
    if (entry.BitField & 1)
        throw ZipException("Encryption not supported");
}

void ReadZip64Block(RecordReader block, ZipEntry &entry, size_t position) {
    if (block.Left() > 28)
        throw BadReadException(Format("  Inconsistent size (0x{0:X4}) for ZIP64 extra field at position 0x{1:X16}",
                                      block.Left(), position));
    entry.UsesZip64 = true;
    for (uint64_t *field : {&entry.UncompressedSize, &entry.CompressedSize, &entry.RelativeOffsetOfLocalHeader}) {
        if (*field != inZip64)
            continue;
        if (block.Left() < 8)
            throw BadReadException(Format("  Missing data for ZIP64 extra field, position 0x{0:X16}", position));
        *field = block.Long();
    }
}

void ReadTimeStamp(uint16_t id, ByteView block, ZipEntry &entry) {
    constexpr uint64_t ticksOf1601 = 504'911'232'000'000'000;
    if (id == 0x000a && block.size() >= 16) {
        if (const auto ticks = SharedUtilities::NumberAt<uint64_t>(block, 8); ticks <= DateTime::MaxTicks - ticksOf1601)
            entry.LastModified = DateTime(int64_t(ticksOf1601 + ticks), DateTimeKind::Utc);
    } else if (id == 0x5455 && block.size() >= 5 && block[0] & 1) {
        entry.LastModified = DateTime::FromUnixSeconds(SharedUtilities::NumberAt<int32_t>(block, 1));
    } else if (id == 0x5855 && block.size() >= 8) {
        entry.LastModified = DateTime::FromUnixSeconds(SharedUtilities::NumberAt<int32_t>(block, 4));
    }
}

void ReadExtraField(Stream &archive, size_t length, ZipEntry &entry) {
    const size_t position = archive.Position();
    entry.Extra = SharedUtilities::ReadBlock(archive, length);
    for (RecordReader blocks(entry.Extra); blocks.Left() >= 4;) {
        const uint16_t id = blocks.Short();
        const Bytes block = blocks.Block(blocks.Short());
        if (id == 0x0001)
            ReadZip64Block(RecordReader(block), entry, position);
        else if (id == 0x0017)
            entry.UsesStrongEncryption = true;
        else
            ReadTimeStamp(id, block, entry);
    }
}

// The signature may also occur in the data by chance. The true record is the one whose CompressedSize is the length of
// the data before it.
void ReadDataDescriptor(Stream &archive, ZipEntry &entry) {
    while (SharedUtilities::FindSignature(archive, DataDescriptor)) {
        const size_t afterSignature = archive.Position();
        const Bytes bytes = SharedUtilities::ReadBlock(archive, entry.LengthOfTrailer() - 4);
        RecordReader record(bytes);
        entry.Crc = record.Int();
        entry.CompressedSize = entry.UsesZip64 ? record.Long() : record.Int();
        entry.UncompressedSize = entry.UsesZip64 ? record.Long() : record.Int();
        if (entry.CompressedSize == afterSignature - 4 - *entry.FileDataPosition)
            return;
        archive.SetPosition(afterSignature);
    }
    throw BadReadException(Format("Entry {0} has no data descriptor", entry.FileName));
}

}

std::optional<ZipEntry> ZipEntry::ReadDirEntry(Stream &archive, bool forIndex) {
    const size_t start = archive.Position();
    if (const uint32_t signature = SharedUtilities::ReadSignature(archive); signature != DirectoryEntry) {
        archive.SetPosition(start);
        if (signature == LocalHeader || signature == EndOfDirectory || signature == Zip64EndOfDirectory)
            return std::nullopt;
        throw BadReadException(Format("  Bad signature (0x{0:X8}) at position 0x{1:X8}", signature, start));
    }
    if (archive.Length() - archive.Position() < 42)
        return std::nullopt;
    const Bytes bytes = SharedUtilities::ReadBlock(archive, 42);
    RecordReader record(bytes);
    ZipEntry entry;
    entry.VersionMadeBy = record.Short();
    ReadCommonFields(record, entry);
    const uint16_t nameLength = record.Short();
    const uint16_t extraLength = record.Short();
    const uint16_t commentLength = record.Short();
    entry.DiskNumber = record.Short();
    entry.InternalFileAttributes = record.Short();
    entry.ExternalFileAttributes = record.Int();
    entry.RelativeOffsetOfLocalHeader = record.Int();
    entry.FileName = ReadText(archive, nameLength, entry);
    if (forIndex)
        SharedUtilities::ReadBlock(archive, extraLength);
    else
        ReadExtraField(archive, extraLength, entry);
    entry.Comment = ReadText(archive, commentLength, entry);
    return entry;
}

std::optional<ZipEntry> ZipEntry::ReadLocalEntry(Stream &archive, bool isFirst) {
    size_t start = archive.Position();
    uint32_t signature = SharedUtilities::ReadSignature(archive);
    if (signature == DataDescriptor || (isFirst && signature == SpanningMarker)) {
        // At the start of an archive, this signature only marks a spanned archive, and nothing follows it. Elsewhere it
        // begins a data descriptor, of which 12 bytes are left.
        SharedUtilities::ReadBlock(archive, isFirst ? 0 : 12);
        start = archive.Position();
        signature = SharedUtilities::ReadSignature(archive);
    }
    if (signature != LocalHeader) {
        archive.SetPosition(start);
        if (signature == DirectoryEntry || signature == EndOfDirectory)
            return std::nullopt;
        throw BadReadException(Format("  Bad signature (0x{0:X8}) at position  0x{1:X8}", signature, start));
    }
    const Bytes bytes = SharedUtilities::ReadBlock(archive, 26);
    RecordReader record(bytes);
    ZipEntry entry;
    ReadCommonFields(record, entry);
    entry.FileName = ReadText(archive, record.Short(), entry);
    ReadExtraField(archive, record.Short(), entry);
    entry.RelativeOffsetOfLocalHeader = start;
    entry.FileDataPosition = archive.Position();
    if (entry.LengthOfTrailer() > 0)
        ReadDataDescriptor(archive, entry);
    else if (entry.CompressedSize <= archive.Length() - archive.Position())
        archive.SetPosition(archive.Position() + entry.CompressedSize);
    else
        throw BadReadException(Format("Entry {0} is cut off", entry.FileName));
    return entry;
}

bool ZipEntry::IsDirectory() const {
    return (InternalFileAttributes == 0 && ExternalFileAttributes & 0x10) || FileName.ends_with('/');
}

size_t ZipEntry::FindData(Stream &archive) {
    if (FileDataPosition)
        return *FileDataPosition;
    try {
        archive.SetPosition(RelativeOffsetOfLocalHeader);
    } catch (const Error &) {
        throw BadStateException(Format("Exception seeking  entry({0}) offset(0x{1:X8}) len(0x{2:X8})", FileName,
                                       RelativeOffsetOfLocalHeader, archive.Length()),
                                std::current_exception());
    }
    const Bytes header = SharedUtilities::ReadBlock(archive, 30);
    FileDataPosition = archive.Position() + SharedUtilities::NumberAt<uint16_t>(header, 26) +
                       SharedUtilities::NumberAt<uint16_t>(header, 28);
    return *FileDataPosition;
}

}
