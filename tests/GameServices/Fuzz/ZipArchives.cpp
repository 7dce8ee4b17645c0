/*
 * Reads an archive twice, by the names in its directory and then from front to back, and aborts if
 * an entry's length is wrong.
 */
#include "GameServices/zip/ZipInputStream.h"

#include <cstdlib>

static void ReadEntry(gs::zip::ZipInputStream &archive, const gs::zip::ZipEntry &entry) {
    try {
        const size_t size = archive.ReadToEnd().size();
        // A stored entry is not compressed, so its compressed size is the length to expect.
        if (size != (entry.CompressionMethod == entry.Stored ? entry.CompressedSize : entry.UncompressedSize))
            std::abort();
    } catch (const gs::zip::ZipException &) {
    }
}

// Reads any bytes as an archive. Each entry must come whole, or be refused by an exception.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    try {
        gs::zip::ZipInputStream archive(std::make_shared<ViewStream>(ByteView(data, size)));
        for (const std::string &name : archive.EntryNames())
            ReadEntry(archive, *archive.GetEntry(name));
        // The lookups by name moved the position, and the second pass must begin at the first
        // entry.
        archive.SetPosition(0);
        while (const gs::zip::ZipEntry *entry = archive.GetNextEntry())
            ReadEntry(archive, *entry);
    } catch (const gs::zip::ZipException &) {
    } catch (const DuplicateKeyError &) {
    }
    return 0;
}
