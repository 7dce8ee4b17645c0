#include "OstrelSdk/OstrelService.h"

#include "Foundation/Files.h"

#include <gtest/gtest.h>

namespace Kelvane::OstrelSdk {
namespace {

struct KeptByPhone : IOstrelNative {
    Identifier GetOstrel() override { return kept; }
    void PutOstrel(const Identifier &identifier) override { kept = identifier; }
    Identifier GenerateOstrel() override { return "new"; }
    void DeleteOstrel() override { kept.reset(); }
    Identifier kept;
};

TEST(OstrelServiceTest, TheFirstPlaceThatHasOneCountsAndTheFileKeepsIt) {
    const struct {
        const char *file, *older, *phone, *expected, *phoneAfterwards;
    } cases[] = {
        {"file", "older", "phone", "file", "phone"},
        {"", "older", "phone", "older", "phone"},
        {"", "", "phone", "phone", "phone"},
        {"", "", "", "new", "new"},
    };
    const auto folder = std::filesystem::path(testing::TempDir()) / ("Ostrel" + std::to_string(getpid()));
    for (const auto &row : cases) {
        WriteFile(folder / "ostrel", row.file);
        WriteFile(folder / "older", row.older);
        const auto phone = std::make_shared<KeptByPhone>();
        phone->kept = row.phone;
        OstrelService service(phone, std::make_shared<NullOstrelCoppa>(),
                              std::make_shared<LegacyLocalOstrelPersister>(
                                  folder / "ostrel", std::make_shared<FileSystemOstrelPersister>(folder / "older")));
        EXPECT_EQ(service.GetIdentifier(), row.expected);
        EXPECT_EQ(ReadFile(folder / "ostrel"), row.expected);
        EXPECT_EQ(phone->kept, row.phoneAfterwards);
    }
    std::filesystem::remove_all(folder);
}

}
}
