/*
 * Carries out app-wide debug actions by driving the same services that the game uses. Each call
 * looks its service up anew. Where the social network or the translations are absent, their
 * functions do nothing, or return an empty list or text.
 */
#include "Game/Debug/AppActions.h"

#include "Game/Accounts/SignIn/AuthKeychain.h"
#include "OstrelSdk/OstrelService.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/TranslationService.h"

namespace Tarrowby {

using namespace Norvex;

void PretendPause(bool isPaused) {
    // Nothing but this event is sent, so only what listens for ApplicationPauseEvent takes part in
    // the pretence.
    ApplicationPauseEvent event;
    event.paused = isPaused;
    Services::Event()->Dispatch(event);
}

void ToggleSocialLogin() {
    IFacebookService *network = Services::Container().ResolveOpt<IFacebookService>();
    // With a service present, the current login state picks the direction: logged in leads to a
    // logout, anything else to a login.
    if (network && network->LoggedIn())
        network->LogOut();
    else if (network)
        network->LoginWithReadPermissions();
}

void RenewDeviceIdentifier() {
    Kelvane::OstrelSdk::OstrelManager::Service()->GenerateNewOstrelForTestingOnly();
    AuthKeychain::SetGuestId("");
}

std::vector<std::string> LocaleTexts() {
    std::vector<std::string> locales;
    if (const ServiceRef<TranslationService> texts; texts)
        for (const LocaleData &locale : texts->AvailableLocales())
            locales.push_back(locale.Locale);
    return locales;
}

std::string CurrentLocaleText() {
    const ServiceRef<TranslationService> texts;
    return texts ? texts->CurrentLocale() : "";
}

void ChangeLocale(const std::string &locale) {
    if (const ServiceRef<TranslationService> texts; texts)
        texts->SetCurrentLocale(locale);
}

}
