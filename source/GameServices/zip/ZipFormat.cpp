/*
 * Finds an archive's directory from the back, and supplies the basic reads for its records.
 * FindCentralDirectory looks for the end record, takes the directory's offset and entry count from
 * it, or follows the ZIP64 locator if they don't fit there, and leaves the stream at the first
 * directory record. The helpers hand over to each other through the stream's position, so the
 * order of their calls matters.
 */
#include "GameServices/zip/ZipFormat.h"

#include "Foundation/Format.h"

namespace gs::zip {

// A stream may return less than was asked for, so this reads on until the target is full or a read
// gives nothing.
static size_t ReadAsMuch(Stream &stream, std::span<uint8_t> target) {
    size_t filled = 0;
    for (size_t count = 1; count > 0 && filled < target.size(); filled += count)
        count = stream.Read(target.subspan(filled));
    return filled;
}

Bytes SharedUtilities::ReadBlock(Stream &stream, size_t count) {
    Bytes block(count);
    if (ReadAsMuch(stream, block) < count)
        throw BadReadException(Format("Could not read block - no data!  (position 0x{0:X8})", stream.Position()));
    return block;
}

uint32_t SharedUtilities::ReadSignature(Stream &stream) {
    std::array<uint8_t, 4> bytes;
    return ReadAsMuch(stream, bytes) == bytes.size() ? NumberAt<uint32_t>(bytes, 0) : 0;
}

std::optional<size_t> SharedUtilities::FindSignature(Stream &stream, uint32_t signature) {
    const size_t start = stream.Position();
    Bytes block(std::min<size_t>(65536, stream.Length()));
    uint32_t lastFour = 0;
    size_t distance = 0;
    while (const size_t count = stream.Read(block)) {
        for (const uint8_t byte : std::span(block).first(count)) {
            // Each new byte enters at the top, so 50 4B 03 04 becomes 0x04034B50. lastFour
            // outlives the block, so a signature split between two blocks is found too.
            lastFour = lastFour >> 8 | uint32_t(byte) << 24;
            if (++distance >= 4 && lastFour == signature) {
                stream.SetPosition(start + distance);
                return distance - 4;
            }
        }
    }
    stream.SetPosition(start);
    return std::nullopt;
}

// A comment of unknown length may follow the record, so the search goes back from the end in growing steps.
static void FindEndOfDirectory(Stream &archive) {
    const auto length = int64_t(archive.Length());
    const int64_t floor = std::max<int64_t>(length - 16384, 10);
    int64_t from = std::max<int64_t>(length - 64, 0);
    // Starts 64 bytes before the end, then 128, 320, 704 and so on, back to 16384 at most. Each
    // search runs to the end again, so a signature that lies across an earlier start is not
    // missed.
    for (int64_t step = 64, round = 1;; step += 32, ++round) {
        archive.SetPosition(size_t(from));
        if (SharedUtilities::FindSignature(archive, EndOfDirectory))
            return;
        if (from <= floor)
            throw ZipException("Cannot find central directory");
        from = std::max(from - step * round, floor);
    }
}

// Moves to the ZIP64 directory, and returns its number of entries. The locator of the ZIP64 record stands directly
// before the record that has just been read.
static uint64_t FindZip64Directory(Stream &archive) {
    if (archive.Position() < 40)
        throw BadReadException("There is no room for the ZIP64 locator");
    // The stream is 20 bytes into the end record, after its signature and 16 bytes more, and the
    // locator fills the 20 bytes before that record. The number at offset 8 of the locator is the
    // position of the ZIP64 record.
    archive.SetPosition(archive.Position() - 40);
    archive.SetPosition(SharedUtilities::NumberAt<uint64_t>(SharedUtilities::ReadBlock(archive, 16), 8));
    if (const uint32_t signature = SharedUtilities::ReadInt(archive); signature != Zip64EndOfDirectory)
        throw BadReadException(Format("  Bad signature (0x{0:X8}) looking for ZIP64 EoCD Record at position 0x{1:X8}",
                                      signature, archive.Position()));
    const Bytes record = SharedUtilities::ReadBlock(archive, 8 + 44);
    archive.SetPosition(SharedUtilities::NumberAt<uint64_t>(record, 8 + 36));
    return SharedUtilities::NumberAt<uint64_t>(record, 8 + 20);
}

uint64_t FindCentralDirectory(Stream &archive) {
    // An archive without entries begins with its end record.
    if (SharedUtilities::ReadInt(archive) == EndOfDirectory)
        return 0;
    FindEndOfDirectory(archive);
    const Bytes record = SharedUtilities::ReadBlock(archive, 16);
    if (const auto disk = SharedUtilities::NumberAt<uint16_t>(record, 2); disk != 0)
        throw ZipException(disk == 0xFFFF
                               ? "Spanned archives with more than 65534 segments are not supported at this time."
                               : "Multi segment archives not supported");
    const auto count = SharedUtilities::NumberAt<uint16_t>(record, 6);
    const auto offset = SharedUtilities::NumberAt<uint32_t>(record, 12);
    if (offset == inZip64)
        return FindZip64Directory(archive);
    if (count == 0xFFFF) {
        // Either there are exactly 65,535 entries, or more than the field can hold: then the archive has a ZIP64
        // directory.
        try {
            // If this fails, the count of 65,535 is taken as exact, and the 32-bit offset below
            // sets the position anew.
            return FindZip64Directory(archive);
        } catch (const Error &) {
        }
    }
    archive.SetPosition(offset);
    return count;
}

}
