#pragma once

#include "Foundation/Streams.h"
#include "Foundation/Time.h"

namespace gs::zip {

// What an archive says of one of its entries. The name is as the archive has it: check it before it becomes a path.
struct ZipEntry {
    static constexpr uint16_t Stored = 0;
    static constexpr uint16_t Deflated = 8;

    // Reads the record at the archive's position. Returns nullopt if there are no more such records. With forIndex the
    // extra field is skipped, so that a broken one spoils only its own entry.
    static std::optional<ZipEntry> ReadDirEntry(Stream &archive, bool forIndex = false);
    // Reads a local header, and moves the archive to the end of the entry's data.
    static std::optional<ZipEntry> ReadLocalEntry(Stream &archive, bool isFirst);

    bool IsDirectory() const;
    bool UsesUtf8() const { return BitField & 0x800; }
    // The length of the record after the data, which has the sizes if the header lacks them.
    size_t LengthOfTrailer() const { return BitField & 0x8 ? (UsesZip64 ? 24 : 16) : 0; }
    // The position of the entry's data, read from the local header unless it is known.
    size_t FindData(Stream &archive);

    std::string FileName;
    std::string Comment;
    Bytes Extra;
    // Local time of the machine that wrote the archive, or UTC if the entry's extra field has a time stamp.
    DateTime LastModified;
    uint16_t VersionMadeBy = 0;
    uint16_t VersionNeeded = 0;
    uint16_t BitField = 0;
    uint16_t CompressionMethod = Deflated;
    uint32_t TimeBlob = 0;
    uint32_t Crc = 0;
    uint64_t CompressedSize = 0;
    uint64_t UncompressedSize = 0;
    uint16_t DiskNumber = 0;
    uint16_t InternalFileAttributes = 0;
    uint32_t ExternalFileAttributes = 0;
    uint64_t RelativeOffsetOfLocalHeader = 0;
    bool UsesZip64 = false;
    bool UsesStrongEncryption = false;
    std::optional<size_t> FileDataPosition;
};

}
