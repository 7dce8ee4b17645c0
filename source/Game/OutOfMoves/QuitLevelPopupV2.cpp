/*
 * Asks whether to leave a level, and shows what is at stake. Calls to show, refresh and bind the
 * view go to the base popup and to a child canvas. The first Close plays an advert before the
 * popup really closes, and isAnswered shuts out further answers until Setup runs again.
 */
#include "Game/OutOfMoves/QuitLevelPopupV2.h"

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Levels/Badges/ProgressBadges.h"
#include "Game/OutOfMoves/IDesperateBuyViews.h"
#include "Game/OutOfMoves/TryAgainAdvert.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

// Empties the list before destroying anything, so a repeated call finds no badges. Those that are
// already gone are skipped.
void QuitLevelPopupChildView::CleanupProgressBadges() {
    for (const Ref<AbstractProgressBadge> &badge : std::exchange(eventProgressBadges, {})) {
        if (badge)
            Destroy(badge->Host());
    }
}

bool QuitLevelPopupV2::Setup() {
    isAnswered = false;
    Norvex::ServiceRef<IVideoAdService>()->LoadInterstitial();
    const auto texts = Norvex::Services::Translation();
    childView->TitleText().SetText(texts->Translate("progress_loss_dialog_header"));
    childView->YesText().SetText(texts->Translate("rateapp_button_green"));
    childView->NoText().SetText(texts->Translate("rateapp_button_red"));
    childView->Animator().SetEnabled(true);
    // Both the object and its banner component may be missing.
    if (const auto banners = bannerManager ? bannerManager->GetComponent<IDesperateBuyPopupsBannerManager>() : nullptr)
        banners->SetupPopupStateOfBanner(DesperateBuyPopupState::OutOfMoves);
    showTriggerHash = SHOW_TRIGGER;
    return true;
}

void QuitLevelPopupV2::AttachOnClickListenerToAllButtons() {
    for (Button *button : GetComponentsInChildren<Button>(true))
        TrackClicksOf(*button);
}

void QuitLevelPopupV2::ShowView() {
    BasePopup::ShowView();
    childCanvasView->ShowView();
}

void QuitLevelPopupV2::RefreshView() {
    BasePopup::RefreshView();
    childCanvasView->RefreshView();
}

void QuitLevelPopupV2::BindComponents() {
    BasePopup::BindComponents();
    childCanvasView->BindComponents();
}

// Undoes BindComponents in reverse order, the child first.
void QuitLevelPopupV2::UnbindComponents() {
    childCanvasView->UnbindComponents();
    BasePopup::UnbindComponents();
}

// Does nothing once Close has been accepted, so a tap during the advert can't give a second
// answer.
void QuitLevelPopupV2::Affirmative() {
    if (!isAnswered)
        BasePopup::Affirmative();
}

void QuitLevelPopupV2::Close() {
    // IsOpen is tested first, so closing a popup that isn't open leaves the flag alone. The
    // exchange tests and sets it in one step, so a second tap starts no second advert. The
    // callback must call the base's Close, because this one would now be stopped by the flag.
    if (IsOpen() && !std::exchange(isAnswered, true))
        TryAgainAdvert::PlayThen({this, [this] { BasePopup::Close(); }});
}

void QuitLevelPopupChildView::Describe(TypeDescription<QuitLevelPopupChildView> type) {
    using Self = QuitLevelPopupChildView;
    type.Base<Component>().Fields<&Self::titleText, &Self::yesText, &Self::noText, &Self::animator>();
}
void QuitLevelPopupV2::Describe(TypeDescription<QuitLevelPopupV2> type) {
    type.Base<BasePopup>()
        .Fields<&QuitLevelPopupV2::childCanvasView, &QuitLevelPopupV2::childView, &QuitLevelPopupV2::bannerManager>();
}
DESCRIBED_TYPE(QuitLevelPopupChildView, "Tarrowby.QuitLevelPopupChildView")
DESCRIBED_TYPE(QuitLevelPopupV2, "Tarrowby.QuitLevelPopupV2")

}
