/*
 * Leads the player from the title to the map. While sounds preload, it waits for the app to be
 * initialised, then binds its components, which brings in the background. The event for the
 * finished background starts a delay, after which the popup for consent opens or the game begins
 * directly. PlayGame announces the loading, moves the game's state on, and leaves this screen up
 * until RemoveTitleScreen arrives.
 */
#include "Game/Launch/TitleScreenController.h"

#include "Game/Configuration/Constants/EUTOSCountries.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Events/LaunchEvents.h"
#include "Game/Events/LoadingEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"
#include "Game/Player/User.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Native/IconSwapper.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Text.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

void TitleScreenController::OnCreated() {
    AbstractComponentBinder::OnCreated();
    const std::string &icon = Services::Config()->Get<SmallFeatureConfig>()->alternateIcon;
    // Compares with the icon in use, so that an unchanged setting causes no swap at each start.
    if (icon != IconSwapper::GetEnabledIcon())
        IconSwapper::SwapIcon(icon);
}

void TitleScreenController::OnStart() {
    WhenAppIsInitialized(Delegate(this, &TitleScreenController::OnAppInitialized));
    PreloadAudio();
    // No step in this class waits for this routine; it runs alongside the rest of the title.
    StartRoutine(RootProjectContext::Instance()->InitializeWeakReferencedServices());
}

void TitleScreenController::PreloadAudio() {
    for (const Ref<SoundDefinition> &sound : soundDefinitionsToPreload) {
        // Entries in both lists may be empty and are passed over.
        if (sound)
            Services::Sound()->PreloadSound(*sound);
    }
    for (const Ref<MusicDefinition> &music : musicDefinitionsToPreload) {
        if (music)
            Services::Sound()->PreloadMusic(*music);
    }
}

// Shows the background, which comes from the theme: the theme is known only now.
void TitleScreenController::OnAppInitialized() {
    // Listens before binding, because the background's event may be dispatched while
    // BindComponents still runs. It reacts once, so a later change of background does not start
    // the delay again.
    Services::Event()->OnNextDispatch<FinishedLoadingTitleScreen>(this, &TitleScreenController::OnBackgroundShown);
    BindComponents();
}

void TitleScreenController::OnBackgroundShown() {
    Services::Async()->AfterDelay(lingerTime, Delegate(this, &TitleScreenController::PerformPrivacy));
}

void TitleScreenController::PerformPrivacy() {
    if (!PerformGDPR())
        PlayGame();
}

bool TitleScreenController::PerformGDPR() {
    // The region is put in lower case before the search, so a device that reports "DE" is looked
    // up as "de".
    const bool isInEurope = std::ranges::count(EUTOSCountries::COUNTRY_CODES, ToLower(Device::Region())) > 0;
    // Any one of these is enough to go on without asking: a region that is not listed, a platform
    // that is not mobile, or an acceptance already recorded. The player's record is consulted only
    // if the first two do not apply.
    if (!isInEurope || !Hostside::Platform::IsMobile ||
        ServiceRef<User>()->Tutorials().HasCompleted(std::string(EUTOSCountries::GDPR_ACCEPTED)))
        return false;
    const auto config = std::make_shared<GDPRPopupConfig>();
    // The watch begins before the popup is handed over, so that its end cannot be missed. The bool
    // is ignored: PlayGame follows whatever its value.
    consentWatch.Begin(config, {this, [this](bool) { PlayGame(); }});
    const auto popups = Services::Popup();
    // The result is passed on to PerformPrivacy, where false starts the game right away.
    if (!popups->Showing())
        return popups->DisplayImmediate(config);
    // Shows this popup when the open one has closed, which may be the message that the disk is full.
    popups->SetNextPopup(config);
    // True although the popup is only queued: PerformPrivacy must not start the game, as
    // consentWatch will do so later.
    return true;
}

void TitleScreenController::PlayGame() {
    GameEventLoadingStarted loading;
    loading.Type = LoadingType::Map;
    Services::Event()->Dispatch(loading);
    Services::Event()->Dispatch<TitlePlayButtonClicked>();
    // Has to be in place before the state moves on, since the request to remove this screen may
    // follow from that.
    Services::Event()->OnNextDispatch<RemoveTitleScreen>(this, &TitleScreenController::Remove);
    // Put off to the end of the frame, so that both events above are dispatched before the state
    // changes.
    Services::Async()->AtEndOfFrame(
        AnswerWith(ServiceRef<IGameController>()->StateAnimator(), GameControllerState::AFFIRMATIVE));
}

void TitleScreenController::Remove() { Destroy(Host()); }

void TitleScreenController::Describe(TypeDescription<TitleScreenController> type) {
    type.Base<AbstractComponentBinder>()
        .Fields<&TitleScreenController::soundDefinitionsToPreload, &TitleScreenController::musicDefinitionsToPreload,
                &TitleScreenController::lingerTime>();
}
DESCRIBED_TYPE(TitleScreenController, "Tarrowby.TitleScreenController")

}
