#pragma once

#include "GameServices/zip/ZipEntry.h"

namespace gs::zip {

// The content of one entry, unpacked as it is read. With the last byte its checksum is tested; data that ends before is
// a BadReadException. It moves the archive, and expects nobody else to.
class ZipEntryReader {
public:
    // A method other than storing and deflating, and encryption, are a ZipException.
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
    // For those who read in small pieces.
    Bytes block;
    ByteView unread;
};

}
