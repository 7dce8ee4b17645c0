/*
 * Asks the player to rate the app and sends a player who agrees to the store of the platform.
 * OnCreated fills in the texts, Setup notes the time of the request, and Affirmative picks one
 * store route before the base class finishes the popup. Each route records the current app version
 * first. That records the player's consent and not a finished rating, since no result is taken
 * from the store.
 */
#include "Game/Retention/RateUsPopup.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Configuration/GameConfig.h"
#include "Game/Player/User.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Native/NativeReviewRequest.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/AppVersion.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Web/ServerRoot.h"

namespace Tarrowby {

using namespace Norvex;

RateUsPopupConfig::RateUsPopupConfig() { type = CanvasViewType::RATING_PROMPT; }
// Rejects just the players known to be under age. RateAppSequencedPopupValidator is stricter, as
// it wants the player to be known to be of age.
bool RateUsPopupConfig::Valid() const { return !IAgeGateService::IsKnownToBeUnderAge(); }

void RateUsPopup::OnCreated() {
    BasePopup::OnCreated();
    headerText->SetText(Services::Translation()->Translate("rateapp_title"));
    mainText->SetText(Services::Translation()->Translate("rateapp_body"));
}

bool RateUsPopup::Setup() {
    // Written when the popup is set up and not when it is answered, so a player who declines also
    // has to wait for the cooldown in RateAppSequencedPopupValidator.
    ServiceRef<User>()->Sessions().SetLastRateRequestDate(DateTimeUtil::GetUnixTime());
    return true;
}

void RateUsPopup::Affirmative() {
    // The order matters if more than one flag holds: Amazon and Flexion are tested before Android,
    // so their own stores win over the general Android route.
    if (Platform::IsIOS) {
        RateApple();
    } else if (Platform::IsAmazon) {
        RateAmazon();
    } else if (Platform::IsFlexion) {
        RateFlexion();
    } else if (Platform::IsAndroid) {
        RateAndroid();
    } else {
        Services::GetLogger<RateUsPopup>().Warn("This platform is not supported");
    }
    BasePopup::Affirmative();
}

void RateUsPopup::RateApple() const {
    UpdateRatedVersion();
    NativeReviewRequest::RequestReview();
}
void RateUsPopup::RateAndroid() const {
    UpdateRatedVersion();
    Device::OpenAddress(ServerRoot::Fill(androidURL));
}
void RateUsPopup::RateAmazon() const {
    UpdateRatedVersion();
    Device::OpenAddress(ServerRoot::Fill(amazonURL));
}
void RateUsPopup::RateFlexion() const {
    UpdateRatedVersion();
    Device::OpenAddress(Services::Config()->Get<GameConfig>()->GetAppUrl());
}
void RateUsPopup::UpdateRatedVersion() const {
    ServiceRef<User>()->Sessions().SetLastRatedVersion(AppVersion::Current());
}

void RateUsPopupConfig::Describe(TypeDescription<RateUsPopupConfig> type) { type.Base<PopupConfig>(); }
void RateUsPopup::Describe(TypeDescription<RateUsPopup> type) {
    using Self = RateUsPopup;
    type.Base<BasePopup>().Fields<&Self::headerText, &Self::mainText, &Self::androidURL, &Self::amazonURL>();
}
DESCRIBED_TYPE(RateUsPopupConfig, "Tarrowby.RateUsPopupConfig")
DESCRIBED_TYPE(RateUsPopup, "Tarrowby.RateUsPopup")

}
