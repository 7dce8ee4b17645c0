/*
 * Checks which of three places supplies the identifier: the file, an older file or the phone. Each
 * row fills all three, asks a new service once, and then looks at what the file and the phone
 * hold.
 */
#include "OstrelSdk/OstrelService.h"

#include "Foundation/Files.h"

#include <gtest/gtest.h>

namespace Kelvane::OstrelSdk {
namespace {

// Returns a whole identifier for a single digit, and any other text unchanged.
std::string Id(std::string_view text) { return text.size() == 1 ? std::string(32, text[0]) : std::string(text); }

struct KeptByPhone : IOstrelNative {
    Identifier GetOstrel() override { return kept; }
    void PutOstrel(const Identifier &identifier) override { kept = identifier; }
    // Doesn't keep what it makes, so a "9" on the phone must have come through PutOstrel().
    Identifier GenerateOstrel() override { return Id("9"); }
    void DeleteOstrel() override { kept.reset(); }
    Identifier kept;
};

TEST(OstrelServiceTest, TheFirstPlaceThatHasAWholeOneCountsAndTheFileKeepsIt) {
    // Texts such as "11111" aren't whole and are passed over like empty ones. The phone's own
    // identifier is never replaced by one from a file; it gets the new one only where it had none.
    const struct {
        const char *file, *older, *phone, *expected, *phoneAfterwards;
    } cases[] = {
        {"1", "2", "3", "1", "3"}, {"", "2", "3", "2", "3"},        {"", "", "3", "3", "3"},
        {"", "", "", "9", "9"},    {"11111", "222", "3", "3", "3"},
    };
    // The process number keeps runs at the same time out of each other's files.
    const auto folder = std::filesystem::path(testing::TempDir()) / ("Ostrel" + std::to_string(getpid()));
    for (const auto &row : cases) {
        WriteFile(folder / "ostrel", Id(row.file));
        WriteFile(folder / "older", Id(row.older));
        const auto phone = std::make_shared<KeptByPhone>();
        phone->kept = Id(row.phone);
        OstrelService service(phone, std::make_shared<NullOstrelCoppa>(),
                              std::make_shared<LegacyLocalOstrelPersister>(
                                  folder / "ostrel", std::make_shared<FileSystemOstrelPersister>(folder / "older")));
        EXPECT_EQ(service.GetIdentifier(), Id(row.expected));
        EXPECT_EQ(ReadFile(folder / "ostrel"), Id(row.expected));
        EXPECT_EQ(phone->kept, Id(row.phoneAfterwards));
    }
    // The path is a folder here, not a file.
    EXPECT_EQ(FileSystemOstrelPersister(folder).Get(), Identifier()) << "what can't be read counts as none";
    std::filesystem::remove_all(folder);
}

}
}
