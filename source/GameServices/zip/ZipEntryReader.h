#pragma once

#include "GameServices/zip/ZipEntry.h"

namespace gs::zip {

// The content of one entry, unpacked as it is read. The checksum is tested at the last byte. Data that ends too early
// throws a BadReadException. During the reading, nothing else may change the position in the archive.
class ZipEntryReader {
public:
    // Throws a ZipException if the entry is encrypted, or neither stored nor deflated.
    ZipEntryReader(Stream &archive, ZipEntry &entry);
    ~ZipEntryReader();

    size_t Read(std::span<uint8_t> target);
    bool IsAtEnd() const { return leftToRead == 0; }

private:
    class Inflater;

    size_t Unpack(std::span<uint8_t> target);
    size_t ReadPacked(std::span<uint8_t> target);

    Stream &archive;
    const ZipEntry &entry;
    std::unique_ptr<Inflater> inflater;
    uint64_t leftInArchive;
    uint64_t leftToUnpack;
    uint64_t leftToRead;
    uint32_t crc = 0;
    // The buffer for callers who read in small pieces, and the part of it that they have not read yet.
    Bytes block;
    ByteView unread;
};

}
