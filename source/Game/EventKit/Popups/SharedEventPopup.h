#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/UI/Timers/TimeLeftDisplays.h"

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

// The configuration of event popups without a configuration class of their own. Their type is set in the content:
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

    // The text of the main button. If null, the button keeps the text of its template.
    Ref<Label> caption;
    // The keys of the main button's text in each state.
    std::string startKey = "event_start";
    std::string progressKey = "play";
    std::string claimKey = "claim";
    std::string endKey = "ok";
    // Opened once the player has started the event.
    Ref<ScriptableEventPopupConfig<>> popupAfterStart;
    // Has a look for each state: "start", "progress", "claim", "end" and "locked". They show and hide parts that aren't
    // visible in every state.
    Ref<Norvex::Looks> looks;

    // The source of the claimed rewards, kept until they have been shown.
    std::shared_ptr<Norvex::IRewardSource> claimed;
};

// Opens another popup of the same event over the current one, when the button on this object is tapped.
class EventPopupOpener final : public Component {
public:
    void Open() const;

    static void Describe(TypeDescription<EventPopupOpener> type);

protected:
    void OnCreated() override;

private:
    Ref<ScriptableEventPopupConfig<>> popup;
};

// Shows the time left of the event from the EventModelComponentDriver above it. Hidden if the event has no end.
class EventTimeLeft final : public TimeLeftDisplay<Norvex::IEventModel> {
public:
    static void Describe(TypeDescription<EventTimeLeft> type);

protected:
    void OnSecond() override;

private:
    Ref<Label> textUi;
    // Has the looks "running", "low" and "ended", for the phases of the countdown.
    Ref<Norvex::Looks> looks;

    bool isHidden = false;
};

}
