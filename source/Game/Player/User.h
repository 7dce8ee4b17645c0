#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/State/IUserStateService.h"

#include <memory>
#include <vector>

namespace gs::state {
struct StateEventArgs;
}

namespace Norvex {
class DefaultSessions;
}

namespace Tarrowby {

// The player as typed access to the state that the client keeps: a few values of its own, and components for all the
// rest. Whoever changes something applies it when done.
//
//     User &user = *Norvex::ServiceRef<User>();
//     user.GetComponent<Inventory>()->Boosters()["SpoonBooster"]->Add(1);
//     user.ApplyChanges();
class BaseUser : public Norvex::IUserStateService, public Target {
public:
    BaseUser();
    static void Describe(TypeDescription<BaseUser> type);

    // The first component that is a T, or none.
    template <typename T>
    T *GetComponent() const {
        for (const std::shared_ptr<Target> &component : components)
            if (const auto found = dynamic_cast<T *>(component.get()))
                return found;
        return nullptr;
    }
    // Has the client take up what was changed, and writes it to this device.
    void ApplyChanges();

    int64_t HasPaid() const override;
    // The first date stays.
    void SetHasPaid(int64_t date) override;
    bool HasConnectedFacebook() const override;
    void SetHasConnectedFacebook(bool hasConnected) override;
    std::string PreferredLocale() const override;
    void SetPreferredLocale(const std::string &locale) override;
    Norvex::ISessions &Sessions() override;
    Norvex::ITutorials &Tutorials() override;
    // The components do that themselves.
    void Reinitialize() override {}

    // The level that is played, or was last. It is not kept over a restart.
    int32_t CurrentLevel = 0;

protected:
    // Each lives as long as the player.
    template <typename T, typename... Arguments>
    T &AddComponent(Arguments &&...arguments) {
        const auto component = std::make_shared<T>(std::forward<Arguments>(arguments)...);
        components.push_back(component);
        return *component;
    }

    // A value at the top of the state. A missing one is stored with its default.
    template <typename T>
    T Get(std::string_view key, const std::type_identity_t<T> &defaultValue) const;
    void Set(std::string_view key, Value value) const;

private:
    void OnStateChange(const gs::state::StateEventArgs &args);

    std::vector<std::shared_ptr<Target>> components;
    std::shared_ptr<Norvex::DefaultSessions> sessions;
    std::shared_ptr<Norvex::ITutorials> tutorials;
};

// The player of this game, with the components Inventory, Levels, Stats, LevelProgressionManager and SelectedBoosters.
class User final : public BaseUser {
public:
    User();
    static void Describe(TypeDescription<User> type);

    // The highest that can be played on the main map. It never goes down.
    int32_t UnlockedLevel() const;
    void SetUnlockedLevel(int32_t value);
    int32_t UnlockedEpisode() const;
    // The last level of the last episode that is open.
    int32_t MaxLevel() const;
    // The end of the content: the last level has been won.
    bool IsEOC() const;
    // In Unix seconds.
    int64_t UnlockedEpisodeTimestamp() const;
    void SetUnlockedEpisodeTimestamp(int64_t value);

    // How many substitutes for missing levels the player has won, plus one: each has another.
    int32_t FallbackLevelOffset() const;
    void SetFallbackLevelOffset(int32_t value);

    // He has accepted the privacy policy, and the compliance service has not confirmed that yet.
    bool PrivacyPolicyAffirmed() const;
    void SetPrivacyPolicyAffirmed(bool value);
};

// Binds the player under all its types, and what its boosters need.
class UserInstaller final : public Norvex::AssetInstaller {
public:
    void InstallBindings() override;
    static void Describe(TypeDescription<UserInstaller> type);
};

}
