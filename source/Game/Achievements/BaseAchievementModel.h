#pragma once

#include "Game/Achievements/AchievementEvents.h"
#include "Game/Achievements/AchievementRewardSource.h"
#include "Game/Achievements/IAchievementState.h"

#include "Engine/LiveEvents/IHasConfigData.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/Utilities/Priority.h"

namespace Norvex {
class EventService;
}

namespace Tarrowby {

// One achievement of the player's: a copy of the designers' template for its type. Its settings are an entry in the
// configuration; what it remembers is kept in a record in the player's state.
class AbstractAchievementModel : public Norvex::AssetComponentHolder,
                                 public virtual IConfiguredAchievementModel,
                                 public virtual Norvex::IHasConfigData {
public:
    using Entry = std::shared_ptr<IAchievementModel>;
    using StateData = IAchievementState::Item;

    // Called before anything else. Derived classes call their base's first.
    virtual void Initialize(std::string id, Entry config, StateData state);

    std::string Id() const override { return id; }
    virtual const std::string &ModelType() const { return modelType; }
    std::string DisplayName() const override { return displayName; }
    std::string StateDataName() const override { return state ? state->Name() : std::string(); }
    std::string Context() const override;
    Norvex::IRewardSource *RewardSource() override { return &rewardSource; }

    // False for good once the achievement has ended. Derived classes may narrow IsActive, but not IsBaseActive.
    bool IsActive() const override { return IsBaseActive(); }
    bool IsBaseActive() const override { return !hasEnded && config && config->IsActive(); }
    bool CanShowComponents() const override { return IsActive(); }

    virtual const Entry &Config() const { return config; }
    virtual const StateData &State() const { return state; }
    AchievementConfigSource Source() const override;
    void SetSource(AchievementConfigSource source) override;
    Dictionary Data() const override { return config ? config->Data() : nullptr; }
    void SetData(const Dictionary &data) override;
    Dictionary ConfigTree() const override { return Data(); }

    // A missing key is stored with the default. Neither function calls User::ApplyChanges.
    template <typename T>
    T GetStateData(std::string_view key, const std::type_identity_t<T> &defaultValue) const {
        return state ? state->GetStateData<T>(key, defaultValue) : defaultValue;
    }
    void SetStateData(std::string_view key, Value value) {
        if (state)
            state->SetStateData(key, std::move(value));
    }

    // Report to analytics, if the model has a component for that.
    virtual void TrackStart();
    virtual void TrackProgress();

    static void Describe(TypeDescription<AbstractAchievementModel> type);

protected:
    void SetConfig(Entry entry) { config = std::move(entry); }
    void SetEnded() { hasEnded = true; }

private:
    std::string modelType;
    std::string displayName;

    std::string id;
    StateData state;
    Entry config;
    bool hasEnded = false;
    AchievementRewardSource rewardSource{*this};
};

// The usual base of achievement models. When the model's entry in the configuration changes, it takes the new one.
class BaseAchievementModel : public AbstractAchievementModel, public Norvex::IPriority {
public:
    ~BaseAchievementModel() override;

    static constexpr std::string_view PRIORITY = "priority";
    static constexpr std::string_view MAP_BADGE_PRIORITY = "mapBadgePriority";
    static constexpr std::string_view WELCOME_SCREEN_PRIORITY = "welcomeScreenPriority";
    static constexpr std::string_view POPUP_PRIORITY = "popupPriority";

    void Initialize(std::string id, Entry config, StateData state) override;

    // The other priorities equal this one, unless the entry says otherwise.
    int32_t Priority() const override { return ConfigData<int32_t>(PRIORITY, 0); }
    int32_t MapBadgePriority() const override { return ConfigData<int32_t>(MAP_BADGE_PRIORITY, Priority()); }
    int32_t WelcomeScreenPriority() const override { return ConfigData<int32_t>(WELCOME_SCREEN_PRIORITY, Priority()); }
    int32_t PopupPriority() const override { return ConfigData<int32_t>(POPUP_PRIORITY, Priority()); }

    static void Describe(TypeDescription<BaseAchievementModel> type);

protected:
    // Called in this order. Derived classes call their base's first.
    virtual void InitializeComponents();
    virtual void InitializeServices() {}
    // The listeners are removed when the model ends.
    virtual void AddEventListeners();
    virtual void RemoveEventListeners();

    virtual void OnAchievementUpdated(AchievementUpdatedEvent &event);
    virtual void OnAchievementEnded(AchievementEndedEvent &event);
    // Whether the event is about the configuration entry for this model. It is enough to compare the types, since only
    // one model of a type runs at a time.
    bool IsEventConfigUpdate(const AbstractAchievementEvent &event) const;

    static Norvex::EventService &EventService();

    // Removed when the model ends. Derived classes use this in AddEventListeners, too.
    Norvex::BusHandlers handlers;
};

}
