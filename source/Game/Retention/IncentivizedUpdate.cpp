/*
 * Asks the player to install a newer version of the app, and pays a reward once he runs it. The
 * service compares the running version with those configured for the store, and remembers for this
 * run whether its popup shows and whether the rewards were granted. The popup chooses its mode in
 * Setup; its button then either opens the store page or passes the service, as a reward source, to
 * the reward flow. Claiming doesn't call GrantRewards: it shows what the flow holds for that
 * source.
 */
#include "Game/Retention/IncentivizedUpdate.h"

#include "Game/Configuration/GameConfig.h"
#include "Game/Player/Sessions/FirstStart.h"
#include "Game/Player/User.h"
#include "Game/UI/BackButton.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "Hostside/Device/AppVersion.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

namespace {

using VersionNumbers = std::array<int32_t, 4>;

// Reads two to four numbers, such as "1.2.10"; empty for any other text. Missing numbers are 0.
std::optional<VersionNumbers> ReadVersion(std::string_view text) {
    const std::vector<std::string> parts = Split(text, '.');
    VersionNumbers numbers{};
    // Neither "12" nor a text with five parts is a version. The upper limit also keeps the index
    // in the loop within the array.
    if (parts.size() < 2 || parts.size() > numbers.size())
        return std::nullopt;
    for (size_t i = 0; i < parts.size(); ++i) {
        // One bad part spoils the whole text: "1.2.x" is unreadable, not 1.2.0.
        const std::optional<int32_t> number = TryParse<int32_t>(parts[i]);
        if (!number || *number < 0)
            return std::nullopt;
        numbers[i] = *number;
    }
    return numbers;
}

// The arrays are compared number by number from the left, so 1.10.0 is newer than 1.9.5, which a
// comparison of texts would get wrong. 1.2 equals 1.2.0 and so isn't newer. If either version is
// unreadable the answer is false, and no update is asked for.
bool IsNewerThanThisApp(std::string_view version) {
    const std::optional<VersionNumbers> wanted = ReadVersion(version), running = ReadVersion(AppVersion::Current());
    return wanted && running && *wanted > *running;
}

const SmallFeatureConfig::IncentivizedUpdate *UpdateSettings() {
    const auto *config = Services::Config()->Get<SmallFeatureConfig>();
    return config && config->incentivizedUpdate ? &*config->incentivizedUpdate : nullptr;
}

// The version is part of the name, so each version of the app can pay its own gift once.
std::string GiftOfThisVersion() { return "update/" + AppVersion::Current(); }

// Whether the reward for this version is still to be granted. Starting an older version on another device can make it
// due once more, but PaidOnce prevents a second gift.
bool IsGiftDue() {
    const Dictionary starts = ServiceRef<User>()->Sessions().StateData();
    // The mark names the version that it was set for. If 1.3.0 is running and the mark says 1.2.0,
    // no gift is due.
    return Lenient<std::string>(starts, UPDATE_REWARD_DUE) == AppVersion::Current() &&
           !PaidOnce::HasPaid(PaidOnce::TREAT, GiftOfThisVersion());
}

}

// --- Service ---

std::optional<IIncentivizedUpdateService::StoreVersion> IncentivizedUpdateService::Version() const {
    const SmallFeatureConfig::IncentivizedUpdate *settings = UpdateSettings();
    if (!settings || !Platform::IsMobile)
        return std::nullopt;
    if (Platform::IsIOS)
        return settings->ios;
    if (Platform::IsAmazon)
        return settings->amazon;
    // The special stores must be handled around this line, because the android entry serves every
    // mobile platform that no other test has caught.
    if (!Platform::IsFlexion)
        return settings->android;
    // This is a copy, so setting the address below leaves the loaded configuration unchanged.
    std::optional<StoreVersion> version = settings->flexion;
    if (version)
        version->url = Services::Config()->Get<GameConfig>()->GetAppUrl();
    return version;
}

bool IncentivizedUpdateService::IsRequired() const {
    const std::optional<StoreVersion> version = Version();
    return version && IsNewerThanThisApp(version->required);
}

bool IncentivizedUpdateService::IsOptional() const {
    const std::optional<StoreVersion> version = Version();
    return version && IsNewerThanThisApp(version->optional);
}

bool IncentivizedUpdateService::IsUpdated() const {
    // Version() must stay first: it is empty if there are no settings, which keeps the next term
    // from using a null pointer. isGranted keeps the answer true after GrantRewards has removed
    // the mark that IsGiftDue needs.
    return Version() && UpdateSettings()->isUpdateRewardEnabled && !Rewards().empty() && (isGranted || IsGiftDue());
}

std::string IncentivizedUpdateService::UpdateUrl() const { return Version().value_or(StoreVersion()).url; }

RewardModels IncentivizedUpdateService::Rewards() const {
    const SmallFeatureConfig::IncentivizedUpdate *settings = UpdateSettings();
    return settings ? settings->rewards : RewardModels();
}

void IncentivizedUpdateService::GrantRewards() {
    // This must come before the mark is removed, since IsUpdated depends on it. The mark goes even
    // if nothing is granted, so rewards that are configured later in the run find no gift due.
    isGranted = IsUpdated();
    ServiceRef<User>()->Sessions().StateData().Remove(UPDATE_REWARD_DUE);
    if (isGranted)
        PaidOnce::Pay(PaidOnce::TREAT, GiftOfThisVersion(),
                      [&] { ServiceRef<IRewardService>()->ApplyAll(Rewards(), this); });
}

void IncentivizedUpdateService::ShowPopup() {
    // Set before the display call, so that an end reported during that call isn't overwritten.
    isShowing = true;
    const auto config = std::make_shared<IncentivizedUpdatePopupConfig>();
    const Action onEnded(this, [this] { isShowing = false; });
    config->closeActions.push_back(onEnded);
    // A popup that is skipped doesn't run its closeActions, but the watch calls back in that case, too.
    watch.Begin(config, {this, [onEnded](bool) { onEnded(); }});
    // If the popup can't be displayed, the flag is cleared here, or IsShowing would stay true with
    // nothing on the screen.
    if (!config->Valid() || !Services::Popup()->DisplayImmediate(config)) {
        watch.Cancel();
        isShowing = false;
    }
}

// --- Popup ---

static IIncentivizedUpdateService &Updates() { return *ServiceRef<IIncentivizedUpdateService>(); }

bool IncentivizedUpdatePopup::Setup() {
    // A required update goes before a reward: a player who has just installed 1.3 while 1.4 is
    // required gets the request to update.
    mode = Updates().IsUpdated() && !Updates().IsRequired() ? Mode::Reward : Mode::Update;
    const bool isReward = mode == Mode::Reward;
    const auto texts = Services::Translation();
    title->SetText(texts->Translate(isReward ? "app_update_title" : "updategame_title"));
    description->SetText(texts->Translate(isReward ? "app_update_body" : "updategame_body"));
    update->SetText(texts->Translate(isReward ? "claim_reward" : "updategame_button"));
    closeButton->SetActive(false);
    return true;
}

void IncentivizedUpdatePopup::OnCanvasViewShowComplete(CanvasViewShowComplete &event) {
    BasePopup::OnCanvasViewShowComplete(event);
    // The event names the view it is about, so other views must not reveal this button. Until then
    // Setup keeps it hidden.
    if (event.CanvasView == this)
        closeButton->SetActive(!Updates().IsRequired());
}

void IncentivizedUpdatePopup::OnAndroidBackButton() {
    if (!Updates().IsRequired())
        BasePopup::OnAndroidBackButton();
}

void IncentivizedUpdatePopup::OnClick() {
    if (mode == Mode::Reward)
        ClaimRewards();
    else
        UpdateGame();
}

// An optional request closes after the click, even without an address. A required one stays, so
// the player finds it again when he returns from the store.
void IncentivizedUpdatePopup::UpdateGame() {
    if (const std::string address = Updates().UpdateUrl(); !address.empty())
        Device::OpenAddress(address);
    if (!Updates().IsRequired())
        Close();
}

void IncentivizedUpdatePopup::ClaimRewards() {
    const ServiceRef<IRewardFlowManager> flow;
    // The interface isn't a reward source itself. The cast reaches the other base of the service
    // behind it, and gives null if that service has no such base.
    const IRewardFlowManager::Sources sources{dynamic_cast<IRewardSource *>(&Updates())};
    // With rewards to show, the popup stays until the flow has completed. Otherwise it closes at
    // once, so the click never leaves the player without a way on.
    if (flow && flow->HasRewards(sources))
        flow->ShowPopup(sources, {.onComplete = Delegate(this, &IncentivizedUpdatePopup::Close)});
    else
        Close();
}

void IncentivizedUpdatePopup::Track(TrackedPopupEvent &event) const {
    // A reward popup is tracked as "_optional", since Setup chooses that mode only if no update is
    // required.
    event.itemID = Name() + (Updates().IsRequired() ? "_required" : "_optional");
    event.Source = Config().AnalyticsSource;
}

void IncentivizedUpdatePopup::DispatchPopupDisplayedEvent() {
    PopupDisplayedEvent event(this);
    Track(event);
    Services::Event()->Dispatch(event);
}

void IncentivizedUpdatePopup::OnButtonClickedForTracking(Button &button) {
    PopupClickEvent event(*this, ClickIdentifierOf(button));
    Track(event);
    Services::Event()->Dispatch(event);
}

void IncentivizedUpdatePopup::DispatchAndroidBackButtonEvent() {
    PopupClickEvent event(*this, AndroidBackButtonPopupHandler::ANDROID_BACK_BUTTON_CLOSE);
    Track(event);
    Services::Event()->Dispatch(event);
}

// --- Descriptions ---

void IncentivizedUpdateService::Describe(TypeDescription<IncentivizedUpdateService> type) {
    type.Interface<IIncentivizedUpdateService>().Constructor<>();
}
void IncentivizedUpdatePopup::Describe(TypeDescription<IncentivizedUpdatePopup> type) {
    type.Base<BasePopup>()
        .Fields<&IncentivizedUpdatePopup::title, &IncentivizedUpdatePopup::description,
                &IncentivizedUpdatePopup::update, &IncentivizedUpdatePopup::closeButton>()
        .Methods<&IncentivizedUpdatePopup::OnClick, &IncentivizedUpdatePopup::UpdateGame,
                 &IncentivizedUpdatePopup::ClaimRewards>();
}
DESCRIBED_TYPE(IncentivizedUpdatePopupConfig, "Tarrowby.IncentivizedUpdatePopupConfig")
DESCRIBED_TYPE(IncentivizedUpdateService, "Tarrowby.IncentivizedUpdateService")
DESCRIBED_TYPE(IncentivizedUpdatePopup, "Tarrowby.IncentivizedUpdatePopup")

}
