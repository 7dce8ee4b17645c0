#pragma once

#include "Foundation/Streams.h"
#include "GameServices/zip/ZipException.h"

// How the records of an archive are found and taken apart. All their numbers have the least significant byte first.
namespace gs::zip {

enum Signature : uint32_t {
    LocalHeader = 0x04034b50,
    DataDescriptor = 0x08074b50,
    DirectoryEntry = 0x02014b50,
    EndOfDirectory = 0x06054b50,
    Zip64EndOfDirectory = 0x06064b50,
    // Begins an archive that was meant to span several disks, but needed only one.
    SpanningMarker = 0x30304b50,
};

// The value of a 32-bit field whose number is too large for it. The number is then in a ZIP64 record.
inline constexpr uint32_t inZip64 = 0xFFFFFFFF;

class SharedUtilities {
public:
    // Throws a BadReadException if the archive ends too early.
    static Bytes ReadBlock(Stream &stream, size_t count);
    static uint32_t ReadInt(Stream &stream) { return NumberAt<uint32_t>(ReadBlock(stream, 4), 0); }
    // Returns 0 at the end of the archive.
    static uint32_t ReadSignature(Stream &stream);
    // Moves the stream to the end of the next `signature`, and returns how many bytes were skipped before it. Without
    // one, returns nullopt and doesn't move.
    static std::optional<size_t> FindSignature(Stream &stream, uint32_t signature);

    template <typename T>
    static T NumberAt(ByteView record, size_t offset) {
        ViewStream numbers(record);
        numbers.SetPosition(offset);
        return numbers.Read<T>(std::endian::little);
    }
};

// Moves the archive to the first record of its central directory, and returns the number of records.
uint64_t FindCentralDirectory(Stream &archive);

}
