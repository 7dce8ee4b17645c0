#pragma once

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

#include <memory>
#include <string>
#include <string_view>

namespace LevelEditor {

struct DeviceSizeInfo;

// What a user has set about one part of the workbench. It is kept with this machine's preferences, as one JSON text.
// Fields that a derived class describes are stored.
class AbstractUserSettingsDefinition {
public:
    // An older key, whose settings are taken over once, and the mark that this was done.
    static constexpr std::string_view LEGACY_PLAYERPREFS_KEY = "pexlar.userSettings";
    static constexpr std::string_view LEGACY_MIGRATED_KEY = "pexlar.userSettings.migrated";
    static constexpr std::string_view BASE_PLAYERPREFS_KEY = "pexlar.user_settings";
    // No seed has been chosen.
    static constexpr int32_t RANDOM_SEED_SENTINEL = -1;

    virtual ~AbstractUserSettingsDefinition() = default;

    virtual std::string PlayerPrefsKey() const = 0;
    // The given one, or a new one by chance.
    virtual int32_t GetRandomSeed(int32_t defaultVal = RANDOM_SEED_SENTINEL, bool forceRandom = false) const;
    // The device that is simulated, or none.
    virtual const DeviceSizeInfo *DeviceInfo() const { return nullptr; }

    // Also onto the disk.
    void SaveSettings();
    template <std::derived_from<AbstractUserSettingsDefinition> T>
    std::unique_ptr<T> Clone() const {
        return std::make_unique<T>(static_cast<const T &>(*this));
    }

    int32_t version = 0;

    static void Describe(TypeDescription<AbstractUserSettingsDefinition> type);

protected:
    AbstractUserSettingsDefinition() = default;
    AbstractUserSettingsDefinition(const AbstractUserSettingsDefinition &) = default;
    AbstractUserSettingsDefinition &operator=(const AbstractUserSettingsDefinition &) = default;

    // The one object of a class, loaded at the first call.
    template <std::derived_from<AbstractUserSettingsDefinition> T>
    static T &LoadedOnce() {
        struct Loaded {
            Loaded() { settings.LoadOnce(T::VERSION); }
            T settings;
        };
        static constinit ProcessWide<Loaded> loaded;
        return loaded.Get().settings;
    }
    // What must not be empty gets its usual value.
    virtual void FillIn() {}
    // Takes over what the older key has, once. False without it.
    virtual bool TryMigration() { return false; }

    void Store() const;
    // What can't be read keeps its default. False where nothing readable is stored.
    bool Load();

private:
    void LoadOnce(int32_t freshVersion);
};

}
