/*
 * Reads archives written by the command-line zip and by a second writer, and compares names and
 * contents with the files they were made from. The fixture writes the files to a folder of its
 * own, runs a shell command there and hands the archive back as bytes. The tests of damage change
 * a few bytes of such an archive, mostly in the first record of the central directory, before
 * opening it. Both ways through an archive are covered: entry after entry, and by name.
 */
#include "GameServices/zip/ZipInputStream.h"

#include "Foundation/FileStream.h"
#include "GameServices/msgpack/Documents.h"
#include "StandIns/Backend/Archive.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <unistd.h>

namespace gs::zip {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

struct ZipArchives : testing::Test {
    ZipArchives() {
        std::mt19937 random(3);
        while (files["large"].size() < 100'000)
            files["large"] += std::to_string(random() % 5000);
        for (const auto &[name, content] : files)
            WriteFile(folder / name, content);
    }
    ~ZipArchives() override { fs::remove_all(folder); }

    // An archive made by the command-line program.
    Bytes Zipped(const std::string &command) {
        // zip adds to an archive that exists, so the entries of an earlier command would stay in
        // it.
        fs::remove(folder / "out.zip");
        EXPECT_EQ(std::system(("cd '" + folder.string() + "' && " + command).c_str()), 0) << command;
        return ByteView(ReadFile(folder / "out.zip")).Copy();
    }
    static ZipInputStream Open(Bytes bytes) { return ZipInputStream(std::make_shared<MemoryStream>(std::move(bytes))); }
    static std::string Content(ZipInputStream &archive) { return std::string(ByteView(archive.ReadToEnd()).Text()); }
    // The record of the first entry in the central directory.
    static uint8_t *Record(Bytes &bytes) { return &bytes[ByteView(bytes).Text().find("PK\1\2")]; }

    const fs::path folder = testing::TempDir() + "ZipArchives" + std::to_string(getpid());
    // The two spellings of shop need a folder whose file system tells them apart; they show that
    // names are matched by case.
    StandIns::FileSet files{{"empty", ""}, {"large", ""}, {"Shop", "upper"}, {"shop", "lower"}};
};

TEST_F(ZipArchives, OfOtherWritersAreRead) {
    const std::string names = " Shop empty large shop";
    // A pipe can't be rewound, so the streamed archive has its sizes behind the data. The
    // commented one has some 9 KB of text behind its end record, past which that record must still
    // be found.
    const std::pair<const char *, Bytes> archives[]{
        {"stored", Zipped("zip -q -0 out.zip" + names)},
        {"deflated", Zipped("zip -q -9 out.zip" + names)},
        {"ZIP64", Zipped("zip -q -fz out.zip" + names)},
        {"streamed", Zipped("zip -q -" + names + " | cat > out.zip")},
        {"commented", Zipped("head -c 9000 large | fold | zip -q -z out.zip" + names)},
        {"libzip", ByteView(StandIns::MakeArchive(files)).Copy()}};
    for (const auto &[kind, bytes] : archives) {
        SCOPED_TRACE(kind);
        ZipInputStream archive = Open(bytes);
        StandIns::FileSet inOrder, byName;
        while (const ZipEntry *entry = archive.GetNextEntry())
            inOrder[entry->FileName] = Content(archive);
        for (const std::string &name : archive.EntryNames()) {
            ASSERT_TRUE(archive.GetEntry(name));
            byName[name] = Content(archive);
        }
        EXPECT_TRUE(inOrder == files && byName == files);
        EXPECT_FALSE(archive.GetEntry("SHOP"));

        archive.GetEntry("large");
        archive.ReadBytes(10);
        archive.SetPosition(0);
        const Bytes start = archive.ReadBytes(10);
        EXPECT_TRUE(std::string(ByteView(start).Text()) + Content(archive) == files["large"]);
    }
    // An end record of 22 bytes, 4 of signature and 18 zeros, is an archive without entries.
    EXPECT_TRUE(Open(FromHex("504b0506" + std::string(36, '0'))).EntryNames().empty());
}

TEST_F(ZipArchives, GoOnWithTheEntryBehindASeek) {
    ZipInputStream archive = Open(Zipped("zip -q out.zip Shop shop"));
    archive.GetNextEntry();
    EXPECT_EQ(archive.Seek(-int64_t(archive.Length()), SeekOrigin::End), 0u);
    EXPECT_THROW(archive.Seek(-1, SeekOrigin::Current), OutOfRangeError);
    EXPECT_EQ(archive.GetNextEntry()->FileName, "Shop");
    // Byte 1 is already past the start of Shop, so the next entry is the one behind it.
    archive.Seek(1, SeekOrigin::Begin);
    EXPECT_EQ(archive.GetNextEntry()->FileName, "shop");
}

TEST_F(ZipArchives, NameEntriesInEitherEncoding) {
    Bytes bytes = Zipped("zip -q out.zip shop");
    // The four bytes replace shop in the central record alone, so the name is taken from there.
    // Without the flag they are read as code page 437, with it as UTF-8, where the first two make
    // one letter.
    std::ranges::copy(ByteView("\xc3\x81\x01p"), Record(bytes) + 46);
    EXPECT_EQ(Open(bytes).EntryNames().at(0), "├ü☺p");
    Record(bytes)[9] |= 0x08;
    EXPECT_EQ(Open(bytes).EntryNames().at(0), "Á\1p");
}

TEST_F(ZipArchives, ThatAreDamagedFail) {
    const Bytes stored = Zipped("zip -q -0 out.zip large"), deflated = Zipped("zip -q out.zip large");
    // Raising byte 22 adds 65536 to the compressed size, more than the file holds; 1 in byte 45
    // puts the entry 16 MB further on. The last cases remove the end record, put 16384 bytes
    // behind it, which is more than are searched, or leave 3 bytes.
    const std::tuple<const Bytes &, std::function<void(Bytes &)>, const char *> cases[]{
        {stored, [](Bytes &bytes) { bytes[500] ^= 1; }, "CRC error: the file being extracted appears to be corrupted."},
        {stored, [](Bytes &bytes) { Record(bytes)[22] += 1; }, "Entry large is cut off"},
        {deflated, [](Bytes &bytes) { Record(bytes)[21] /= 2; }, "Entry large is cut off"},
        {deflated, [](Bytes &bytes) { Record(bytes)[24] += 1; }, "Entry large is cut off"},
        {deflated, [](Bytes &bytes) { Record(bytes)[10] = 12; }, "unsupported compression method (0x0C, BZIP2)"},
        {deflated, [](Bytes &bytes) { Record(bytes)[8] |= 1; }, "Encryption not supported"},
        {deflated, [](Bytes &bytes) { Record(bytes)[45] = 1; }, "Exception seeking  entry(large)"},
        {deflated, [](Bytes &bytes) { Record(bytes)[3] = 0; }, "Bad signature (0x00014B50)"},
        {deflated, [](Bytes &bytes) { bytes.resize(bytes.size() - 22); }, "Cannot read that as a ZipFile"},
        {deflated, [](Bytes &bytes) { bytes.resize(bytes.size() + 16384); }, "Cannot read that as a ZipFile"},
        {deflated, [](Bytes &bytes) { bytes.resize(3); }, "Cannot read that as a ZipFile"}};
    for (const auto &[sound, damage, message] : cases) {
        Bytes bytes = sound;
        damage(bytes);
        EXPECT_THAT(FailureOf<ZipException>([&] {
                        ZipInputStream archive = Open(bytes);
                        archive.GetEntry("large");
                        archive.ReadToEnd();
                    }),
                    HasSubstr(message));
    }
}

TEST_F(ZipArchives, LoseOnlyTheEntryWhoseRecordIsBroken) {
    Bytes bytes = Zipped("zip -q -fz out.zip Shop shop");
    // The record says that the compressed size is in the ZIP64 block, but that block has none.
    std::fill_n(Record(bytes) + 20, 4, 0xff);
    ZipInputStream archive = Open(bytes);
    EXPECT_THROW(archive.GetEntry("Shop"), BadReadException);
    ASSERT_TRUE(archive.GetEntry("shop"));
    EXPECT_EQ(Content(archive), "lower");
}

TEST_F(ZipArchives, HoldTheirFileUntilTheyAreClosed) {
    Zipped("zip -q out.zip large");
    ZipInputStream archive(folder / "out.zip");
    archive.GetEntry("large");
    EXPECT_THROW(FileStream(folder / "out.zip", FileMode::Write), SharingViolationError);
    EXPECT_TRUE(Content(archive) == files["large"]);
    archive.Close();
    EXPECT_THROW(archive.ReadToEnd(), InvalidOperationError);
    // Once closed the archive lets go of the file, and opening it for writing empties it.
    EXPECT_EQ(FileStream(folder / "out.zip", FileMode::Write).Length(), 0u);
}

}
}
