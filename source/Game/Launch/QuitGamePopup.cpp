/*
 * Fills a confirmation popup with translated texts when it is created, and dispatches
 * QuitApplication once the player agrees. Nothing here ends the program itself: that is left to
 * the handlers of the event.
 */
#include "Game/Launch/QuitGamePopup.h"

#include "Game/Events/GameControllerEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void QuitGamePopup::OnCreated() {
    BasePopup::OnCreated();
    const auto translation = Norvex::Services::Translation();
    // Without a translation service, all four labels keep the text they already have.
    if (!translation)
        return;
    titleText->SetText(translation->Translate("quit_game_confirm_title"));
    bodyTex->SetText(translation->Translate("quit_game_confirm_body"));
    quitText->SetText(translation->Translate("quit_game_button"));
    keepPlayingText->SetText(translation->Translate("keep_playing"));
}

void QuitGamePopup::Affirmative() {
    // Ignores further taps, as only the player's first answer counts.
    if (!IsOpen() || Hiding())
        return;
    BasePopup::Affirmative();
    // Comes after the base class has handled the answer, so handlers of the event find that step
    // already done.
    Norvex::Services::Event()->Dispatch<QuitApplication>();
}

void QuitGamePopup::Describe(TypeDescription<QuitGamePopup> type) {
    using Self = QuitGamePopup;
    type.Base<BasePopup>().Fields<&Self::titleText, &Self::bodyTex, &Self::quitText, &Self::keepPlayingText>();
}
DESCRIBED_TYPE(QuitGamePopup, "Tarrowby.QuitGamePopup")

}
