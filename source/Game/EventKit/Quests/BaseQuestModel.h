#pragma once

#include "Game/EventKit/Data/DataWrappers.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/EventKit/Quests/IBaseQuestModel.h"

#include "Engine/LiveEvents/Quests/AbstractQuestModel.h"
#include "Engine/LiveEvents/Quests/QuestEvents.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/Utilities/Priority.h"
#include "Foundation/Lenient.h"

namespace gs::quest {
class DefaultQuestManager;
struct QuestEventArgs;
}

namespace Tarrowby {

// When any quest has changed its state, the models of all quests raise this event.
struct QuestModelStateChangeEvent : Norvex::ContextlessEvent {};

// The base of all events that are quests. It adds three stores of values by name, and remembers what the player has not
// seen yet.
//
//     ConfigData<int32_t>("maxWins", 3)          from the definition's "data": what designers set
//     GetStateData<bool>("hasSeenGuide", false)  from the record's "data": what the event remembers
//     GetVarsData<int64_t>("expiresAt", 0)       from the record's "vars", which the definition's expressions also see
//
// A value that is missing, null or doesn't convert reads as the default. A setting that doesn't convert is also an
// error in the log. Reading never writes. Writes are saved at once. They need the client's usual quest manager, and a
// quest without a record remembers nothing.
class BaseQuestModel : public Norvex::AbstractQuestModel,
                       public IBaseQuestModel,
                       public virtual IProgressEvent,
                       public IFeaturedEvent,
                       public Norvex::IPriority {
public:
    ~BaseQuestModel() override;

    static constexpr std::string_view DATA_PATH = "data";
    static constexpr std::string_view VARS_PATH = "vars";
    static constexpr std::string_view IS_FEATURED = "isFeatured";
    static constexpr std::string_view PRIORITY = "priority";
    static constexpr std::string_view MAP_BADGE_PRIORITY = "mapBadgePriority";
    static constexpr std::string_view POPUP_PRIORITY = "popupPriority";
    static constexpr std::string_view WELCOME_SCREEN_PRIORITY = "welcomeScreenPriority";
    static constexpr std::string_view MAIN_QUEST = "mainQuest";
    static constexpr std::string_view LAST_COMPLETION_TRACKED = "lastCompletionTracked";

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;

    // --- Values by name ---

    Dictionary ConfigTree() const override { return DictionaryAt(Config(), DATA_PATH); }
    template <typename T>
    T ConfigData(std::string_view dataName, const std::type_identity_t<T> &defaultValue) const {
        return ObjectDataWrapper(ConfigTree()).GetData<T>(dataName, defaultValue);
    }

    using IHasStateData::GetStateData;
    Value GetStateData(std::string_view dataName, const Value &defaultValue) const override {
        const Value found = ValueAt(StateArea(DATA_PATH), dataName);
        return found.IsNull() ? defaultValue : found;
    }
    void SetStateData(std::string_view dataName, const Value &dataValue) override {
        Write(DATA_PATH, {}, dataName, dataValue);
    }
    // Reads a value within nested dictionaries. SetStateDataAtPath creates those that are missing.
    template <typename T>
    T GetStateDataAtPath(std::string_view dataName, const std::type_identity_t<T> &defaultValue,
                         std::initializer_list<std::string_view> keyPath) const {
        Dictionary place = StateArea(DATA_PATH);
        for (const std::string_view key : keyPath)
            place = DictionaryAt(place, key);
        return Read<T>(place, dataName, defaultValue);
    }
    void SetStateDataAtPath(std::string_view dataName, const Value &dataValue,
                            std::initializer_list<std::string_view> keyPath) {
        Write(DATA_PATH, keyPath, dataName, dataValue);
    }

    template <typename T>
    T GetVarsData(std::string_view dataName, const std::type_identity_t<T> &defaultValue) const {
        return Read<T>(StateArea(VARS_PATH), dataName, defaultValue);
    }
    void SetVarsData(std::string_view dataName, const Value &dataValue) { Write(VARS_PATH, {}, dataName, dataValue); }

    // --- Progress ---

    // How far the quest has come, from 0 to 1. After a completion it stays 1 until the player has seen that.
    float Progress() const override;
    float LastProgress() const { return lastProgress; }
    bool HasProgressed() const override { return previouslyCompleted || Progress() > lastProgress; }
    // Whether this quest was completed, or a quest whose "mainQuest" is this one.
    bool MilestoneReached() const override { return milestoneReached; }
    virtual void SetMilestoneReached(bool value) { milestoneReached = value; }
    bool PreviouslyCompleted() const override { return previouslyCompleted; }
    void SetPreviouslyCompleted(bool value) { previouslyCompleted = value; }
    bool PreviouslyExpired() const override { return previouslyExpired; }
    void SetPreviouslyExpired(bool value) { previouslyExpired = value; }
    void RefreshLastProgress() override;

    // In milliseconds, never negative.
    int64_t TimeLeft() const override;
    bool CanMakeProgressOnLevelWin() const override { return IsActive(); }
    bool WillLoseProgressOnLoss() const override { return CanMakeProgressOnLevelWin(); }

    FeaturedEventType IsFeatured() const override { return FeaturedEventType(ConfigData<int32_t>(IS_FEATURED, 0)); }
    // The other priorities equal this one unless the definition says otherwise.
    int32_t Priority() const override { return ConfigData<int32_t>(PRIORITY, 0); }
    int32_t MapBadgePriority() const override { return ConfigData<int32_t>(MAP_BADGE_PRIORITY, Priority()); }
    int32_t PopupPriority() const override { return ConfigData<int32_t>(POPUP_PRIORITY, Priority()); }
    int32_t WelcomeScreenPriority() const override { return ConfigData<int32_t>(WELCOME_SCREEN_PRIORITY, Priority()); }

    // The id of the quest that this one is a step of; empty if there is none.
    std::string MainQuestId() const;
    // The completion rate that was reported last; -1 before the first report.
    int32_t LastCompletionTracked() const { return GetStateData<int32_t>(LAST_COMPLETION_TRACKED, -1); }
    void SetLastCompletionTracked(int32_t value) { SetStateData(LAST_COMPLETION_TRACKED, value); }

    // Called when the quest has begun.
    virtual void Activate();
    // These two call the component that reports to analytics, if there is one.
    virtual void TrackActivation();
    virtual void TrackCompletion();

    static void Describe(TypeDescription<BaseQuestModel> type);

protected:
    // Called within Initialize. Subclasses call their base class's first.
    virtual void InitializeServices() {}
    virtual void AddEventListeners();
    // Called when the model is removed.
    virtual void RemoveEventListeners();

    virtual void OnQuestModelActivated(Norvex::QuestModelActivated &event);
    virtual void OnQuestModelComplete(Norvex::QuestModelCompleted &event);
    virtual void OnQuestModelRemoved(Norvex::QuestModelRemoved &event);
    // Called when the player's state has changed. The model begins anew if the quest now has another record: another
    // player's, or one from another device. In a level, it waits until the player is back on the map.
    virtual void OnFinishUserStateChangeEvent();
    // Whether the quest's record has been replaced since the model last looked it up.
    bool HasOtherRecord() const;
    void OnQuestStateChange(const gs::quest::QuestEventArgs &event);
    // Called after each write, so that the client saves the changed state.
    static void OnSetStateDataComplete(gs::quest::DefaultQuestManager &manager);

    // All are removed with the model, including those that subclasses add in AddEventListeners.
    Norvex::BusHandlers handlers;

private:
    template <typename T>
    static T Read(const Dictionary &place, std::string_view name, const T &defaultValue) {
        return Lenient<T>(place, name).value_or(defaultValue);
    }
    Dictionary StateArea(std::string_view area) const { return DictionaryAt(StateObject(), area); }
    void Write(std::string_view area, std::initializer_list<std::string_view> keyPath, std::string_view name,
               const Value &value);
    void BeginAnew();

    // The quest's record as last looked up, to notice when another one has replaced it.
    Dictionary knownRecord = nullptr;
    float lastProgress = 0;
    bool milestoneReached = false;
    bool previouslyCompleted = false;
    bool previouslyExpired = false;
};

}
