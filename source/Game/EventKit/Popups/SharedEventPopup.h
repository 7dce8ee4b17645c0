#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/UI/Timers/TimeLeftDisplays.h"

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

// For popups whose template says which they are:
//
//     { "type": "ScriptableSharedEventPopupConfig", "data": { "popupType": 990201, "AnalyticsName": "FiveWins" } }
struct SharedEventPopupConfig : EventPopupConfig {
    static void Describe(TypeDescription<SharedEventPopupConfig> type);
};

// The popup of an event that needs no class for it. Its main button does what comes next: it starts the event, leads to
// the next level, or claims what the event has won.
class SharedEventPopup : public BaseEventPopup<EventPopupConfig> {
public:
    void OnShowComplete() override;
    void Affirmative() override;

    static void Describe(TypeDescription<SharedEventPopup> type);

protected:
    void Initialize() override;

private:
    Norvex::PlayerFacingStates State() const;
    void Start();
    void Claim();

    // Of the main button. Without it the button says what the template says.
    Ref<Label> caption;
    // What it says in each state, as text keys.
    std::string startKey = "event_start";
    std::string progressKey = "play";
    std::string claimKey = "claim";
    std::string endKey = "ok";
    // Follows once the player has started the event.
    Ref<ScriptableEventPopupConfig<>> popupAfterStart;
    // "start", "progress", "claim", "end" and "locked": for parts that are not always seen.
    Ref<Norvex::Looks> looks;

    // Until its rewards have been shown.
    std::shared_ptr<Norvex::IRewardSource> claimed;
};

// On a button of an event's popup: opens another popup of the same event over it.
class EventPopupOpener final : public Component {
public:
    void Open() const;

    static void Describe(TypeDescription<EventPopupOpener> type);

protected:
    void OnCreated() override;

private:
    Ref<ScriptableEventPopupConfig<>> popup;
};

// The time left of any event, below an EventModelComponentDriver. It is not seen while the event has no end.
class EventTimeLeft final : public TimeLeftDisplay<Norvex::IEventModel> {
public:
    static void Describe(TypeDescription<EventTimeLeft> type);

protected:
    void OnSecond() override;

private:
    Ref<Label> textUi;
    // Is shown "running", "low" or "ended".
    Ref<Norvex::Looks> looks;

    bool isHidden = false;
};

}
