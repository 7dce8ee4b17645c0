#pragma once

#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/Tutorials.h"

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/State/StorageModule.h"
#include "Engine/Utilities/Modules.h"

#include <memory>
#include <vector>

namespace gs {
class Client;
}

namespace Norvex {
class BlockadeToken;
}

namespace Tarrowby {

// The player's state: a few values here, the rest in components (StateComponent.h). Whoever changes something calls
// ApplyChanges() at the end.
//
//     User &user = *Norvex::ServiceRef<User>();
//     user.GetComponent<Inventory>()->Boosters()["SpoonBooster"]->Add(1);
//     user.ApplyChanges();
class BaseUser : public Norvex::IUserStateService,
                 public Norvex::IStorageService,
                 public Norvex::ModuleOwner<Norvex::IStorageService>,
                 public Target {
public:
    ~BaseUser() override;
    static void Describe(TypeDescription<BaseUser> type);

    // The root of the player's state, as it is now.
    const Dictionary &StateData() const override;
    // Hands the changes to the client, which also writes them to this device at the end of the frame.
    void ApplyChanges() override;

    // The first component that is a T, or null. Only the first call for each T searches.
    template <typename T>
    T *GetComponent() const {
        static const size_t question = NewQuestion();
        if (question < answers.size() && answers[question].component)
            return static_cast<T *>(answers[question].component);
        const Cast cast = [](IUserComponent &component) -> void * { return dynamic_cast<T *>(&component); };
        return static_cast<T *>(Search(question, cast));
    }
    template <typename T>
    bool TryGetComponent(T *&component) const {
        component = GetComponent<T>();
        return component != nullptr;
    }
    Tarrowby::Sessions &Sessions() override { return *GetComponent<Tarrowby::Sessions>(); }
    Tarrowby::Tutorials &Tutorials() override { return *GetComponent<Tarrowby::Tutorials>(); }

    // --- The main map ---

    // The last episode that has been released, and that episode's last level.
    virtual int32_t MaxEpisode() const = 0;
    virtual int32_t MaxLevel() const = 0;
    // The highest level that can be played. It never goes down.
    virtual int32_t UnlockedLevel() const = 0;
    virtual void SetUnlockedLevel(int32_t value) = 0;
    virtual int32_t UnlockedEpisode() const = 0;
    // Whether the player is at the end of the content: the last level has been won.
    virtual bool IsEOC() const = 0;
    // In Unix seconds.
    STORED_KEY(UnlockedEpisodeTimestamp, "unlockedEpisodeTimestamp", int64_t, 0, WriteBack);
    STORED_KEY(CurrentAirship, "currentAirship", std::string, "airship_default", WriteBack);
    // The level that is being played, or was played last. Not saved.
    int32_t CurrentLevel = 0;

    // --- Account and preferences ---

    STORED_GETTER(HasPaid, "hasPaid", int64_t, 0, WriteBack, override);
    // Stores only the date of the first payment. PurchaseStats has that of the last one.
    void SetHasPaid(int64_t date) override;
    STORED_OVERRIDE(HasConnectedFacebook, "hasConnectedFacebook", bool, false, WriteBack);
    STORED_OVERRIDE(PreferredLocale, "preferredLocale", std::string, "", WriteBack);
    STORED_KEY(Language, "language", std::string, "en_us", WriteBack);
    STORED_KEY(Subscribed, "subscribed", bool, false, WriteBack);
    // The player has accepted the privacy policy, but the compliance service has not confirmed that yet.
    STORED_KEY(PrivacyPolicyAffirmed, "privacyPolicyAffirmed", bool, false, WriteBack);
    std::optional<std::string> SocialId() const;

    // Does nothing, because the components follow a replaced state by themselves.
    void Reinitialize() override {}

protected:
    BaseUser();

    // Adds a component, which lives as long as the player.
    template <std::derived_from<IUserComponent> T, typename... Arguments>
    T &Add(Arguments &&...arguments) {
        return static_cast<T &>(Keep(std::make_unique<T>(std::forward<Arguments>(arguments)...)));
    }
    void BindComponents();
    // An exception of one component is logged, and doesn't stop the others.
    void InitializeComponents();
    void UpdateComponents();

    virtual void OnStateChange(const gs::state::StateEventArgs &args) = 0;
    virtual void OnStateVersionChange(const gs::state::StateEventArgs &args) = 0;
    virtual void OnStateRecovered(const gs::state::StateEventArgs &args) = 0;

    gs::Client &client;

private:
    using Cast = void *(*)(IUserComponent &component);
    struct Answer {
        void *component = nullptr;
        // How many components GetComponent has already tried for this type. Later calls go on after them.
        size_t searched = 0;
    };

    static size_t NewQuestion();
    void *Search(size_t question, Cast cast) const;
    IUserComponent &Keep(std::unique_ptr<IUserComponent> component);

    std::vector<std::unique_ptr<IUserComponent>> components;
    mutable std::vector<Answer> answers;
    mutable Dictionary root = nullptr;
};

// The player of this game. Its components are listed in UserComponents.cpp.
class User final : public BaseUser {
public:
    User();
    ~User() override;
    static void Describe(TypeDescription<User> type);

    // Whether a player has been built and validated in this process.
    static bool Initialized();

    int32_t MaxEpisode() const override;
    int32_t MaxLevel() const override;
    int32_t UnlockedLevel() const override;
    void SetUnlockedLevel(int32_t value) override;
    int32_t UnlockedEpisode() const override;
    bool IsEOC() const override;

    STORED_GETTER(Name, "name", std::string, "", LeaveMissing);
    // Sets the name, and calls ApplyChanges itself.
    void SetName(const std::string &name);
    // Counts the fallback levels that the player has won, starting at 1. They replace missing levels, and this decides
    // which of them comes next.
    STORED_KEY(FallbackLevelOffset, "flo", int32_t, 1, WriteBack);
    STORED_KEY(LevelStreak, "ls", int32_t, 0, WriteBack);

private:
    void AddComponents();
    void ValidateState();
    // Whether the unlocked levels have changed since the last validation.
    bool HasProgressChanged() const;
    void StateUpdated();

    void OnStateChange(const gs::state::StateEventArgs &args) override;
    void OnStateVersionChange(const gs::state::StateEventArgs &args) override;
    void OnStateRecovered(const gs::state::StateEventArgs &args) override;

    // Held until the end of the frame in which the player was built.
    std::unique_ptr<Norvex::BlockadeToken> userInitializedToken;
};

// Registers the player in the service container under all its types, and the services that belong to it.
class UserInstaller final : public Norvex::AssetInstaller {
public:
    void InstallBindings() override;
    static void Describe(TypeDescription<UserInstaller> type);
};

}
