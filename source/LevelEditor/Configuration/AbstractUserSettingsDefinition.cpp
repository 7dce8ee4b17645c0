/*
 * Keeps a settings object in the preferences as the JSON text of its described fields. LoadOnce
 * reads that text, fills in defaults and then offers migration, and SaveSettings fills in, stores
 * and flushes.
 */
#include "LevelEditor/Configuration/AbstractUserSettingsDefinition.h"

#include "Foundation/Json.h"
#include "Foundation/Preferences.h"
#include "Foundation/Random.h"
#include "Hostside/Frames/Console.h"

namespace LevelEditor {

static constexpr std::string_view keyMember = "PlayerPrefsKey";

namespace {

// Writes settings, which have no references to objects.
class SettingsWriter final : public WriteContext {
    Value ReferenceTo(const Object &) override { return {}; }
};
class SettingsReader final : public ReadContext {
    Object *FindReference(const Value &, const Type &) override { return nullptr; }
    void Report(const std::string &) override {}
};

}

// Seeds other than -1 come back unchanged, so 0 stays 0.
int32_t AbstractUserSettingsDefinition::GetRandomSeed(int32_t defaultVal, bool) const {
    return defaultVal == RANDOM_SEED_SENTINEL ? SharedRandom().NextInt(1, INT32_MAX) : defaultVal;
}

void AbstractUserSettingsDefinition::Store() const {
    SettingsWriter writer;
    const Dictionary members = WriteFields(Instance::Of(const_cast<AbstractUserSettingsDefinition &>(*this)), writer);
    // The key is added beside the fields, and Load takes it out again before it reads them.
    members.Set(keyMember, PlayerPrefsKey());
    Preferences::Current().SetText(PlayerPrefsKey(), Json::Stringify(members));
}

void AbstractUserSettingsDefinition::SaveSettings() {
    FillIn();
    Store();
    // Store has already set the text in the preferences, so a failed flush is only reported to the
    // console and doesn't reach the caller.
    try {
        Preferences::Current().Flush();
    } catch (const Error &error) {
        Console::Error("The user's settings can't be saved: " + error.Message());
    }
}

bool AbstractUserSettingsDefinition::Load() {
    const std::string text = Preferences::Current().GetText(PlayerPrefsKey());
    try {
        // Empty text becomes an empty Value, which takes the same way out as JSON that isn't an
        // object.
        const Value stored = text.empty() ? Value() : Json::Parse(text);
        if (!stored.IsDictionary())
            return false;
        const Dictionary members = stored.AsDictionary();
        members.Remove(keyMember);
        SettingsReader reader;
        ReadFields(Instance::Of(*this), members, reader);
        return true;
    } catch (const JsonError &) {
        return false;
    }
}

void AbstractUserSettingsDefinition::LoadOnce(int32_t freshVersion) {
    const bool wasStored = Load();
    if (!wasStored)
        version = freshVersion;
    FillIn();
    // TryMigration has to come first: with the operands swapped, || would skip it whenever nothing
    // was stored.
    if (TryMigration() || !wasStored)
        Store();
}

void AbstractUserSettingsDefinition::Describe(TypeDescription<AbstractUserSettingsDefinition> type) {
    type.Abstract().Fields<&AbstractUserSettingsDefinition::version>();
}
DESCRIBED_TYPE(AbstractUserSettingsDefinition, "LevelEditor.AbstractUserSettingsDefinition")

}
