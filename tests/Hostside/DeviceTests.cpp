#include "Foundation/Files.h"
#include "Foundation/Preferences.h"
#include "Hostside/Device/CrashKeys.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/StageFixture.h"

#include <thread>

namespace {

using testing::ElementsAre;

class DeviceTest : public StageTest {
protected:
    DeviceTest() { Folders::SetRoot(root); }
    ~DeviceTest() override {
        ResetProcessState();
        std::filesystem::remove_all(root);
    }

    const std::filesystem::path root = std::filesystem::path(testing::TempDir()) / "device-test";
};

class Setting {
public:
    Setting(const char *name, const std::string &value) : name(name), before(std::getenv(name) ?: "") {
        setenv(name, value.c_str(), 1);
    }
    ~Setting() { setenv(name, before.c_str(), 1); }

private:
    const char *name;
    const std::string before;
};

TEST_F(DeviceTest, KeepsEverythingBelowTheFolderGiven) {
    EXPECT_EQ(Folders::PersistentData().parent_path(), root);
    EXPECT_TRUE(is_directory(Folders::PersistentData()));
    EXPECT_TRUE(is_directory(Folders::Cache()));
    EXPECT_NE(Folders::Cache(), Folders::PersistentData());

    const std::string id = Device::UniqueId();
    EXPECT_THAT(id, testing::MatchesRegex("[0-9a-f]{32}"));
    // The id is saved at once, so that it outlives a crash.
    EXPECT_EQ(Preferences(root / "settings").GetText("deviceId"), id);
    ResetProcessState();
    EXPECT_EQ(Device::UniqueId(), id);

    remove_all(Folders::PersistentData());
    EXPECT_GT(Device::FreeSpace(), 0);
    EXPECT_GE(Device::TotalSpace(), Device::FreeSpace());
}

TEST_F(DeviceTest, TheLocaleIsThatOfTheUsersPrograms) {
    struct Case {
        const char *setting;
        const char *locale;
        const char *region;
    };
    const Case cases[] = {{"de_AT.UTF-8@euro", "de-AT", "AT"}, {"fr", "fr", "US"}, {"C.UTF-8", "en-US", "US"}};
    for (const Case &each : cases) {
        const Setting all("LC_ALL", ""), messages("LC_MESSAGES", ""), language("LANG", each.setting);
        EXPECT_EQ(Device::Locale(), each.locale);
        EXPECT_EQ(Device::Region(), each.region) << each.setting;
    }
}

TEST_F(DeviceTest, OpensOnlyWebAddressesAndWithoutAShell) {
    const std::filesystem::path opener = root / "bin" / "xdg-open", result = root / "opened";
    WriteFile(opener, "#!/bin/sh\nprintf '%s|%s' $# \"$1\" >" + result.string() + ".new\nmv " + result.string() +
                          ".new " + result.string() + "\n");
    permissions(opener, std::filesystem::perms::owner_all);
    const Setting path("PATH", opener.parent_path().string() + ":" + std::getenv("PATH"));

    const char *const refused[] = {"",           "--help",      "file:///etc/passwd",      "javascript:alert(1)",
                                   "https://",   "example.com", "https://example.com/a b", "https://example.com/\n",
                                   "xhttp://a/", "http"};
    for (const char *address : refused)
        EXPECT_FALSE(Device::OpenAddress(address)) << address;

    const std::string address = "HTTPS://example.com/?a=$(touch%20x);b&c='*'";
    EXPECT_TRUE(Device::OpenAddress(address));
    for (int i = 0; i < 60'000 && !exists(result); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(ReadFile(result), "1|" + address);
}

TEST_F(DeviceTest, ExceptionsInTheLogAreFollowedByTheCrashKeys) {
    std::vector<std::string> entries;
    Console::AddHandler([&](const ConsoleEntry &entry) { entries.push_back(entry.text); });
    CrashKeys::Set("level", "12");
    CrashKeys::Set("state", "Map");
    CrashKeys::Set("secret", "x");
    CrashKeys::Set("secret", "");
    Console::Error("Only an error");
    Console::Exception(std::make_exception_ptr(Error("Broken")));
    EXPECT_THAT(entries, testing::UnorderedElementsAre("Only an error", testing::HasSubstr("Broken"),
                                                       "That was with level: 12, state: Map"));
    TakeErrors();
}

}
