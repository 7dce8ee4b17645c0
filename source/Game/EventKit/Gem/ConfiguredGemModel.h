#pragma once

#include "Game/EventKit/Data/DataWrappers.h"
#include "Game/EventKit/Gem/BaseGemModel.h"

#include "Engine/Utilities/Priority.h"
#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

class FeatureServiceHelper;
class Stats;

// The base of user events that read and write values by name.
//
//     ConfigData<int32_t>("maxWins", 3)          from the event's definition: what designers set
//     GetStateData<bool>("hasSeenGuide", false)  from the player's copy: what the event remembers
//
// A missing or null value reads as the default. So does one that doesn't convert, but it also logs an error. Lists and
// dictionaries are the event's own, not copies, so change only a clone. All that is written within a frame is saved and
// sent together at its end.
class ConfiguredGemModel : public BaseGemModel,
                           public IFeaturedEvent,
                           public Norvex::IPriority,
                           public virtual Norvex::IHasConfigData,
                           public virtual IHasStateData {
public:
    ~ConfiguredGemModel() override;

    static constexpr std::string_view IS_FEATURED = "isFeatured";
    static constexpr std::string_view PRIORITY = "priority";
    static constexpr std::string_view POPUP_PRIORITY = "popupPriority";
    // The key in the state that says whether the player has done something in the current run.
    static constexpr std::string_view PLAYED = "played";

    void Initialize(UserEvent userEvent) override;
    void Dispose() override;

    // --- Values by name ---

    ObjectDataWrapper Config() const { return ObjectDataWrapper(ConfigTree()); }
    Dictionary ConfigTree() const override;
    template <typename T>
    T ConfigData(std::string_view name, const std::type_identity_t<T> &defaultValue) const {
        return Config().GetData<T>(name, defaultValue);
    }
    // All settings as one record.
    template <typename T>
    T GetGemEventData() const {
        return GemUserEvent()->Event ? GemUserEvent()->Event->GetData<T>() : T();
    }

    template <typename T>
    T GetStateData(std::string_view name, const std::type_identity_t<T> &defaultValue) const {
        return stateDataPayload ? stateDataPayload->GetData<T>(name, defaultValue)
                                : ObjectDataWrapper(GemUserEvent()->Data).GetData<T>(name, defaultValue);
    }
    Value GetStateData(std::string_view name, const Value &defaultValue) const final {
        return GetStateData<Value>(name, defaultValue);
    }
    void SetStateData(std::string_view name, const Value &value) final;

    // Pays a prize, but never twice, even if the event's own note of the claim is lost. Each prize of the event needs
    // an id of its own, such as "card-2/spot-5". By default the source is the event's. The event may note the claim
    // only if this returns true. See GrantedPrizes.
    [[nodiscard]] bool Pay(std::string_view prizeId, const Norvex::RewardModels &rewards, int32_t seed = -1,
                           Norvex::IRewardSource *source = nullptr);
    bool HasPaid(std::string_view prizeId) const;

    // --- Common values ---

    FeaturedEventType IsFeatured() const override { return FeaturedEventType(ConfigData<int32_t>(IS_FEATURED, 0)); }
    int32_t Priority() const override { return ConfigData<int32_t>(PRIORITY, 0); }
    int32_t PopupPriority() const override { return ConfigData<int32_t>(POPUP_PRIORITY, Priority()); }

    // Rounds that the player has played since the event began.
    virtual int32_t RoundsSinceStart() const = 0;
    // Whether the feature's content is ready. Also true if there is no feature to wait for.
    bool FeatureServiceReady() const;

    static void Describe(TypeDescription<ConfiguredGemModel> type);

protected:
    bool IsRunning() const;
    // How many times the player has ever begun a level.
    static int32_t TotalRoundsPlayed();
    virtual void InitializeComponents() { BaseGemModel::InitializeComponents(); }
    // Saves at once, not at the end of the frame.
    void SaveState(ObjectDataWrapper state);

    // The state with the changes of this frame; nullopt if there are none.
    std::optional<ObjectDataWrapper> stateDataPayload;

private:
    void FlushData();

    Routine flushPayloadAtEndOfFrame;
    // One of the model's components.
    const FeatureServiceHelper *featureServiceHelper = nullptr;
};

}
