/*
 * Tests that user settings survive a restart, that unreadable ones are replaced by defaults, and
 * that legacy ones are taken over. Settings live as JSON text in the preferences, so the tests
 * write or read that text directly and compare it with what UserSettingsDefinition::Instance()
 * gives. A restart is simulated by resetting the process state, after which Instance() has to load
 * from the preferences again.
 */
#include "LevelEditor/Configuration/UserSettingsDefinition.h"

#include "Foundation/Json.h"
#include "Foundation/Preferences.h"
#include "Foundation/ProcessState.h"
#include "Hostside/ContentFixture.h"
#include "LevelEditor/Configuration/PexlarConfig.h"

namespace LevelEditor {
namespace {

using Settings = UserSettingsDefinition;

class SettingsTest : public ContentTest {
protected:
    static std::string Stored() { return Preferences::Current().GetText(Settings::PLAYERPREFS_KEY); }
    static void Store(std::string_view key, std::string_view text) { Preferences::Current().SetText(key, text); }
    static void Restart() {
        // Flushing comes first, so that the stored texts outlive the reset of the state in memory.
        Preferences::Current().Flush();
        ResetProcessState();
    }
};

}

TEST_F(SettingsTest, FreshOnesAreStoredAtOnceAndFoundByTheNextRun) {
    Settings &settings = Settings::Instance();
    EXPECT_EQ(settings.version, 1);
    EXPECT_THAT(settings.userRoles, testing::ElementsAre("LevelDesigner"));
    // SaveSettings has not been called yet: the first call of Instance() must have stored the
    // defaults itself.
    const Dictionary stored = Json::Parse(Stored()).AsDictionary();
    EXPECT_EQ(stored["PlayerPrefsKey"], Value(Settings::PLAYERPREFS_KEY));
    EXPECT_EQ(stored["doFTUE"], Value(true));

    settings.name = "ann";
    settings.canvasScale = -40;
    settings.deviceScale["Phone"] = 0.5f;
    settings.userRoles = {"QA", "Dev"};
    settings.SaveSettings();
    Restart();
    // Instance() is called afresh, because the reference from above belongs to the state before
    // the reset.
    EXPECT_EQ(Settings::Instance().name, "ann");
    EXPECT_EQ(Settings::Instance().canvasScale, -40);
    EXPECT_THAT(Settings::Instance().deviceScale, testing::ElementsAre(std::pair("Phone", 0.5f)));
    EXPECT_THAT(Settings::Instance().userRoles, testing::ElementsAre("QA", "Dev"));
}

TEST_F(SettingsTest, WhatCannotBeReadGivesWayToFreshOnes) {
    // Three ways to fail: text that breaks off, valid JSON that is not an object, and an object
    // whose fields have the wrong types.
    for (const std::string_view broken : {"{\"name\": \"an", "[1]", "{\"canvasScale\": \"wide\", \"name\": 3}"}) {
        Store(Settings::PLAYERPREFS_KEY, broken);
        Restart();
        EXPECT_EQ(Settings::Instance().canvasScale, 0) << broken;
        EXPECT_EQ(Settings::Instance().screenResolution, "Default") << broken;
    }
}

TEST_F(SettingsTest, OlderOnesAreTakenOverOnce) {
    Store(Settings::PLAYERPREFS_KEY, R"({"version": 1, "name": "new", "doFTUE": false, "userRoles": ["QA"]})");
    // deviceScale is a number here instead of a dictionary, which must not keep the other legacy
    // fields from being taken over.
    Store(Settings::LEGACY_PLAYERPREFS_KEY,
          R"({"name": "old", "canvasScale": 25, "deviceRotationDict": {"Phone": 90}, "deviceScale": 3})");
    Restart();
    EXPECT_EQ(Settings::Instance().name, "old");
    EXPECT_EQ(Settings::Instance().canvasScale, 25);
    EXPECT_THAT(Settings::Instance().deviceRotationDict, testing::ElementsAre(std::pair("Phone", 90)));
    // The legacy settings don't have these fields, so the new ones' values stay.
    EXPECT_FALSE(Settings::Instance().doFTUE);
    EXPECT_THAT(Settings::Instance().userRoles, testing::ElementsAre("QA"));
    // The merged settings are already stored under the new key, without a call of SaveSettings.
    EXPECT_EQ(Json::Parse(Stored()).AsDictionary()["name"], Value("old"));

    // The legacy text is still stored. With this mark set it no longer counts, or "old" would
    // replace "ann" again.
    Preferences::Current().SetInt(Settings::LEGACY_MIGRATED_KEY, 1);
    Settings::Instance().name = "ann";
    Settings::Instance().SaveSettings();
    Restart();
    EXPECT_EQ(Settings::Instance().name, "ann");
}

}
