/*
 * Unpacks one entry piece by piece. Read hands out content, Unpack produces it and adds it to the
 * checksum, and ReadPacked fetches packed bytes, either for Inflater or, in a stored entry,
 * straight into the target. leftInArchive counts the packed bytes still to fetch, leftToUnpack the
 * content still to unpack, and leftToRead the content the caller has yet to get. The last two
 * differ by what waits in unread.
 */
#include "GameServices/zip/ZipEntryReader.h"

#include "Foundation/Format.h"
#include "GameServices/zip/ZipException.h"

#include <zlib.h>

namespace gs::zip {

static constexpr size_t unpackedBlockSize = 4096;

static std::string MethodName(uint16_t method) {
    static constexpr std::pair<uint16_t, const char *> names[]{{0, "Store"},     {1, "Shrink"}, {8, "DEFLATE"},
                                                               {9, "Deflate64"}, {12, "BZIP2"}, {14, "LZMA"},
                                                               {19, "LZ77"},     {98, "PPMd"}};
    for (const auto &[number, name] : names)
        if (number == method)
            return name;
    return Format("Unknown (0x{0:X4})", method);
}

class ZipEntryReader::Inflater {
public:
    explicit Inflater(uint64_t packedSize) : packed(std::clamp<uint64_t>(packedSize, 1, 16384)) {
        // Negative window bits make zlib expect a raw deflate stream, as ZIP stores it, without
        // zlib's own header and checksum.
        if (inflateInit2(&state, -MAX_WBITS) != Z_OK)
            throw std::bad_alloc();
    }
    ~Inflater() { inflateEnd(&state); }

    // Unpacks data into the target. Returns how many bytes it wrote; 0 at the end of the data.
    size_t Inflate(ZipEntryReader &source, std::span<uint8_t> target) {
        state.next_out = target.data();
        state.avail_out = uInt(target.size());
        // Ends when the target is full, the stream ends, or zlib reports Z_BUF_ERROR because there
        // is no more input. That last case does not throw here: Unpack sees it when the count is
        // 0.
        for (int status = Z_OK; status == Z_OK && state.avail_out > 0;) {
            if (state.avail_in == 0) {
                state.next_in = packed.data();
                state.avail_in = uInt(source.ReadPacked(packed));
            }
            status = inflate(&state, Z_NO_FLUSH);
            if (status != Z_OK && status != Z_STREAM_END && status != Z_BUF_ERROR)
                throw BadReadException(Format("Entry {0} is damaged: {1}", source.entry.FileName, state.msg));
        }
        return target.size() - state.avail_out;
    }

private:
    z_stream state{};
    Bytes packed;
};

ZipEntryReader::ZipEntryReader(Stream &archive, ZipEntry &entry)
    : archive(archive), entry(entry), leftInArchive(entry.CompressedSize) {
    const uint16_t method = entry.CompressionMethod;
    if (method != ZipEntry::Stored && method != ZipEntry::Deflated)
        throw ZipException(Format("Entry {0} uses an unsupported compression method (0x{1:X2}, {2})", entry.FileName,
                                  method, MethodName(method)));
    if (entry.UsesStrongEncryption)
        throw ZipException("Encrypted archives not supported");
    // A position past the end is lowered to the end, so that the first Read finds no data and
    // throws.
    archive.SetPosition(std::min(entry.FindData(archive), archive.Length()));
    if (method == ZipEntry::Deflated)
        inflater = std::make_unique<Inflater>(entry.CompressedSize);
    leftToRead = leftToUnpack = inflater ? entry.UncompressedSize : entry.CompressedSize;
}

ZipEntryReader::~ZipEntryReader() = default;

size_t ZipEntryReader::Read(std::span<uint8_t> target) {
    if (IsAtEnd() || target.empty())
        return 0;
    size_t count = 0;
    // Large reads go straight to the target, small ones through block. With 50 bytes left, a
    // target of 100 gets them directly; a target of 10 has up to 50 unpacked into block, takes 10
    // and leaves the others in unread.
    if (unread.empty() && target.size() >= std::min<uint64_t>(unpackedBlockSize, leftToUnpack)) {
        count = Unpack(target);
    } else {
        if (unread.empty()) {
            block.resize(unpackedBlockSize);
            unread = ByteView(block.data(), Unpack(block));
        }
        count = std::min(target.size(), unread.size());
        std::copy_n(unread.data(), count, target.data());
        unread = unread.subspan(count);
    }
    // By the last byte everything has been unpacked, so crc covers the whole content. On a
    // mismatch leftToRead is not lowered, and IsAtEnd stays false.
    if (count == leftToRead && crc != entry.Crc)
        throw BadCrcException(Format("CRC error: the file being extracted appears to be corrupted. "
                                     "Expected 0x{0:X8}, Actual 0x{1:X8}",
                                     entry.Crc, crc));
    leftToRead -= count;
    return count;
}

size_t ZipEntryReader::Unpack(std::span<uint8_t> target) {
    target = target.first(std::min<uint64_t>({target.size(), leftToUnpack, INT32_MAX}));
    const size_t count = inflater ? inflater->Inflate(*this, target) : ReadPacked(target);
    // Read calls this only while content is still owed, so zero bytes mean that the data ran out.
    if (count == 0)
        throw BadReadException(Format("Entry {0} is cut off", entry.FileName));
    crc = uint32_t(crc32_z(crc, target.data(), count));
    leftToUnpack -= count;
    return count;
}

size_t ZipEntryReader::ReadPacked(std::span<uint8_t> target) {
    const size_t count = archive.Read(target.first(std::min<uint64_t>(target.size(), leftInArchive)));
    leftInArchive -= count;
    return count;
}

}
