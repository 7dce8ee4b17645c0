#pragma once

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

#include <memory>
#include <string>
#include <string_view>

namespace LevelEditor {

struct DeviceSizeInfo;

// The user's settings for one part of the workbench. They are kept in this machine's preferences as one JSON text.
// Fields that a derived class describes are stored.
class AbstractUserSettingsDefinition {
public:
    // The key of older settings, which are taken over once. LEGACY_MIGRATED_KEY marks that this was done.
    static constexpr std::string_view LEGACY_PLAYERPREFS_KEY = "pexlar.userSettings";
    static constexpr std::string_view LEGACY_MIGRATED_KEY = "pexlar.userSettings.migrated";
    static constexpr std::string_view BASE_PLAYERPREFS_KEY = "pexlar.user_settings";
    static constexpr int32_t RANDOM_SEED_SENTINEL = -1;

    virtual ~AbstractUserSettingsDefinition() = default;

    virtual std::string PlayerPrefsKey() const = 0;
    // Returns the given seed, or a random one if that is RANDOM_SEED_SENTINEL.
    virtual int32_t GetRandomSeed(int32_t defaultVal = RANDOM_SEED_SENTINEL, bool forceRandom = false) const;
    // The simulated device, or null.
    virtual const DeviceSizeInfo *DeviceInfo() const { return nullptr; }

    // Stores the settings, and writes them to the disk at once.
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

    // The only object of the class, loaded at the first call.
    template <std::derived_from<AbstractUserSettingsDefinition> T>
    static T &LoadedOnce() {
        struct Loaded {
            Loaded() { settings.LoadOnce(T::VERSION); }
            T settings;
        };
        static constinit ProcessWide<Loaded> loaded;
        return loaded.Get().settings;
    }
    // Fills in the defaults of empty settings that need a value.
    virtual void FillIn() {}
    // Takes over the settings of the older key, once. Returns true if the settings must then be stored.
    virtual bool TryMigration() { return false; }

    void Store() const;
    // Settings that can't be read keep their defaults. False if nothing readable is stored.
    bool Load();

private:
    void LoadOnce(int32_t freshVersion);
};

}
