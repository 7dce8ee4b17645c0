/*
 * Fills in the texts of the hunt's invitation and of its congratulation, and leads the player from
 * the invitation to the main popup. Both read the event model when they open, tell it that they
 * were shown, and pick a translation key by its state. The invitation's play button starts the
 * task, sets the main popup as the next one, and then closes.
 */
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2Popups.h"

#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"

namespace Tarrowby {

using namespace Norvex;

// --- The invitation ---

void TreasureHuntV2StartEventPopup::Initialize() {
    TreasureHuntV2GemModel &hunt = *EventModel();
    bannerText->SetText(Services::Translation()->Translate(titleKey));
    Refresh(hunt);
    hunt.PopupShown();
    hunt.OptInShown();
    StartTimer();
}

void TreasureHuntV2StartEventPopup::Refresh(const TreasureHuntV2GemModel &model) const {
    ITranslationService &texts = *Services::Translation();
    // The duration is in seconds and the time left in milliseconds. A task of 7200 s with
    // 5,000,000 ms left gives 7,200,000 < 5,000,000, so the text without a time limit is used, as
    // the event ends before the task's time could.
    const bool isTimed = model.TaskDuration() * 1000 < model.TimeLeft();
    mainText->SetText(isTimed ? texts.Translate(BODY_KEY, TimeFormat::MinutesOrHoursTranslated(
                                                              model.TaskDuration() / TimeFormat::MinuteInSeconds))
                              : texts.Translate(std::string(BODY_KEY) + std::string(NO_TIMER_KEY)));
    playButtonText->SetText(texts.Translate(START_KEY));
}

void TreasureHuntV2StartEventPopup::OnPlayButton() {
    if (TreasureHuntV2GemModel *hunt = EventModel()) {
        // A completed event has no task to start, but the button still leads to the main popup.
        if (!hunt->EventComplete())
            hunt->StartTask();
        const auto config = std::make_shared<TreasureHuntV2MainPopupConfig>();
        config->ID = hunt->Id();
        config->useOverlay = true;
        config->isFullScreen = true;
        config->overlayColorOverride = Color::Clear;
        config->usePooling = true;
        Services::Popup()->SetNextPopup(config);
    }
    Close();
}

// --- After the last chest ---

void TreasureHuntV2CongratsPopup::Initialize() {
    EventModel()->PopupShown();
    Refresh(*EventModel());
}

void TreasureHuntV2CongratsPopup::Refresh(const TreasureHuntV2GemModel &model) const {
    // Without completion the final chest can be won again, so the text differs.
    mainText->SetText(Services::Translation()->Translate(model.EventComplete() ? bodyCompleteKey : bodyInfiniteKey));
}

void TreasureHuntV2StartEventPopup::Describe(TypeDescription<TreasureHuntV2StartEventPopup> type) {
    using Self = TreasureHuntV2StartEventPopup;
    type.Base<PopupOfModel>()
        .Fields<&Self::titleKey, &Self::bannerText, &Self::mainText, &Self::playButtonText>()
        .Methods<&Self::OnPlayButton, &Self::OnXButton>();
}
void TreasureHuntV2CongratsPopup::Describe(TypeDescription<TreasureHuntV2CongratsPopup> type) {
    type.Base<PopupOfModel>().Fields<&TreasureHuntV2CongratsPopup::mainText>();
}
DESCRIBED_TYPE(TreasureHuntV2StartEventPopup, "Tarrowby.TreasureHuntV2StartEventPopup")
DESCRIBED_TYPE(TreasureHuntV2CongratsPopup, "Tarrowby.TreasureHuntV2CongratsPopup")

}
