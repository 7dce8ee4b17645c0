/*
 * Keeps granted rewards until the player has seen them, and shows them in one popup at a time.
 * Grants arrive as events and go into `rewards`; those that count as noted are also recorded
 * through UnseenRewards, from which ReadUnseen rebuilds the list when the player's state changes.
 * ShowPopup queues a request, ShowWaiting starts the next one while currentConfig is null, and
 * OnShowingEnded clears it, tells the caller and moves on. Rewards leave the list when their popup
 * hides or closes, not when it opens.
 */
#include "Game/Rewards/RewardFlowManager.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/State/ClientStore.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Game/Configuration/RewardFlowConfig.h"
#include "Game/Events/PrizeEvents.h"
#include "Game/Rewards/MajorRewardFlowPopupConfig.h"
#include "Game/Rewards/UnseenRewards.h"
#include "Hostside/Frames/Console.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {

using namespace Norvex;

static std::shared_ptr<RewardSetData> ChooseRewardSetData(IRewardSource *source, std::shared_ptr<RewardSetData> given) {
    const auto *overrider = dynamic_cast<const IRewardSetDataOverrider *>(source);
    // The source's own data wins over the given data, even if it is null. A null source has no
    // override, since the cast then gives null.
    return overrider && overrider->ShouldOverrideRewardSetData() ? overrider->OverrideRewardSetData() : given;
}

static void SetRewardSetData(UnifiedRewardPopupConfig &config, std::shared_ptr<RewardSetData> data) {
    // A configuration that can't carry such data is left as it is, and the data is dropped.
    if (auto *presenting = dynamic_cast<IRewardSetDataPopupConfig *>(&config))
        presenting->SetRewardSetData(std::move(data));
}

RewardFlowManager::RewardFlowManager(EventService &events) {
    events.AddEventHandler<RewardGrantedEvent>(this, &RewardFlowManager::OnRewardGranted);
    events.AddEventHandler<CanvasViewHideBegin>(this, &RewardFlowManager::OnPopupHides);
    events.AddEventHandler<PopupClosedEvent>(this, &RewardFlowManager::OnPopupClosed);
    events.AddEventHandler<MatchGame::LevelLoadComplete>(this, &RewardFlowManager::OnReset);
    events.AddEventHandler<PlayerRests>(this, &RewardFlowManager::OnPlayerRests);
    events.AddEventHandler<TimeboxMoved>(this, &RewardFlowManager::OnTimeboxMoved);
    events.AddEventHandler<FinishUserStateChangeEvent>(this, &RewardFlowManager::ReadUnseen);
    // Reads once right away, for the state that is already there; the handler above covers later
    // changes.
    ReadUnseen();
}

const Type &RewardFlowManager::DefaultRewardPopupConfigType() const {
    // Any other value of the setting leads to the unified popup.
    const bool isMajor = RewardFlowConfig::Current().defaultRewardFlow == "majorRewardFlow";
    return isMajor ? Type::Of<MajorRewardFlowPopupConfig>() : Type::Of<UnifiedRewardPopupConfig>();
}

std::shared_ptr<UnifiedRewardPopupConfig> RewardFlowManager::NewDefaultRewardPopupConfig() const {
    return DefaultRewardPopupConfigType().Create<Config>();
}

// --- Collecting ---

void RewardFlowManager::OnRewardGranted(RewardGrantedEvent &event) {
    if (event.Reward && event.Reward->Quantity != 0)
        AddReward(std::make_shared<RewardFlowData>(event));
}

// Called for any popup with rewards. They count as seen when it begins to hide, because the game may end during the
// hide animation.
void RewardFlowManager::OnPopupHides(CanvasViewHideBegin &event) {
    if (const auto *shown = dynamic_cast<const Config *>(event.ViewConfig()))
        RemoveRewards(*shown);
}

// Rewards also count as seen when their popup is closed by force. OnPopupHides isn't called then.
void RewardFlowManager::OnPopupClosed(PopupClosedEvent &event) {
    // If OnPopupHides has already run for this popup, its rewards are gone from the list and
    // nothing more is removed.
    if (const auto *shown = dynamic_cast<const Config *>(event.PopupConfig.get()))
        RemoveRewards(*shown);
}

IRewardFlowManager::RewardList RewardFlowManager::GetRewards(const Sources &sources) const {
    return RewardsOf({sources.begin(), sources.end()});
}

IRewardFlowManager::RewardList RewardFlowManager::RewardsOf(const KeptSources &sources) const {
    // The result follows the order of `rewards`, not that of the sources.
    RewardList found;
    for (const std::shared_ptr<RewardFlowData> &reward : rewards) {
        for (const KeptRewardSource &source : sources) {
            if (KeptRewardSource::SourcesAreEqual(reward->Source, source))
                found.push_back(reward);
        }
    }
    return found;
}

void RewardFlowManager::AddReward(std::shared_ptr<RewardFlowData> reward) {
    if (!reward)
        return;
    // Has to come before the push below, which moves the reward away.
    if (UnseenRewards::IsNoted(*reward))
        UnseenRewards::Note(*reward);
    // OnPlayerRests measures from here, so that a fresh grant isn't forgotten too early.
    lastGrant = Clock::Current().Monotonic();
    rewards.push_back(std::move(reward));
}

void RewardFlowManager::RemoveReward(const RewardFlowData &reward) { Remove({&reward}); }

void RewardFlowManager::RemoveRewards(const Config &config) {
    std::vector<const RewardFlowData *> shown;
    for (const std::shared_ptr<RewardFlowData> &reward : config.Rewards())
        shown.push_back(reward.get());
    // Saved at once, so that they never come again, even if the game is killed now.
    if (Remove(shown))
        WritePlayerState();
}

// Removes the source's rewards, since the player needn't be shown them any more. The contents of a chest stay, because
// he has seen only the closed chest: a popup shows them later, at the latest on the map.
void RewardFlowManager::RemoveRewards(IRewardSource &source) {
    std::vector<const RewardFlowData *> ofSource;
    for (const std::shared_ptr<RewardFlowData> &reward : GetRewards({&source})) {
        // Marked before the check that follows, so that a drawn reward already counts as owed
        // there and stays in the list.
        if (reward->isDrawn)
            UnseenRewards::SetOwed(*reward);
        if (!UnseenRewards::IsOwed(*reward))
            ofSource.push_back(reward.get());
    }
    // The result is ignored: unlike the overload for a popup, this one doesn't write the player's
    // state itself.
    Remove(ofSource);
}

// Compares addresses, so a popup must carry the very objects from `rewards`; equal copies would
// remove nothing. The noted ones are gathered during the erasing, and the shared pointers in
// `noted` keep them alive for HandOver, whose result tells RemoveRewards whether to save.
bool RewardFlowManager::Remove(const std::vector<const RewardFlowData *> &shown) {
    RewardList noted;
    std::erase_if(rewards, [&](const std::shared_ptr<RewardFlowData> &reward) {
        const bool isShown = std::ranges::count(shown, reward.get()) > 0;
        if (isShown && UnseenRewards::IsNoted(*reward))
            noted.push_back(reward);
        return isShown;
    });
    return UnseenRewards::HandOver(noted);
}

void RewardFlowManager::OnReset() {
    // Must come first, because it looks in `rewards` for the very entries that the next line
    // erases.
    ForgetKnown();
    std::erase_if(rewards, [](const auto &reward) { return !UnseenRewards::IsLasting(*reward); });
    for (const std::shared_ptr<RewardFlowData> &reward : rewards)
        reward->isCounted = true;
}

// Forgets the rewards that don't wait for a popup: the features that granted them have shown them by now.
void RewardFlowManager::OnPlayerRests(PlayerRests &event) {
    constexpr float enough = 2;
    // Both spans must reach 2 seconds: after 5 seconds of rest, a reward granted 1 second ago
    // still holds this back.
    if (event.Seconds >= enough && (Clock::Current().Monotonic() - lastGrant).TotalSeconds() >= enough)
        ForgetKnown();
}
// Forgets them in UnseenRewards, but leaves them in `rewards`, where a popup can still find them
// until OnReset.
void RewardFlowManager::ForgetKnown() {
    RewardList known;
    std::ranges::copy_if(rewards, std::back_inserter(known),
                         [](const auto &reward) { return !UnseenRewards::IsLasting(*reward); });
    UnseenRewards::Forget(known);
}

void RewardFlowManager::OnTimeboxMoved(TimeboxMoved &event) { UnseenRewards::MoveTime(event.Id, event.From, event.By); }

// Updates `rewards` from the list in the player's state. Rewards that the list lacks belonged to another player, or
// were shown on another device, so they are dropped.
void RewardFlowManager::ReadUnseen() {
    // The old list is set aside so that Read can be given the existing rewards while `rewards` is
    // replaced.
    RewardList others = std::move(rewards);
    rewards = UnseenRewards::Read(others);
    // Rewards that aren't noted can't be expected in the player's state, so they are carried over
    // by hand, behind the ones that were read. Without this, each change of state would lose them.
    std::ranges::copy_if(others, std::back_inserter(rewards),
                         [](const auto &reward) { return !UnseenRewards::IsNoted(*reward); });
}

// --- Showing ---

void RewardFlowManager::SetPopupRewardSetData(Config &config, const Sources &sources,
                                              std::shared_ptr<RewardSetData> data) {
    // Without sources, the configuration keeps the data it has.
    if (!sources.empty())
        SetRewardSetData(config, ChooseRewardSetData(sources.front(), std::move(data)));
}

void RewardFlowManager::ShowPopup(const Sources &sources, RewardShowOptions options) {
    // The caller is told at once when there is nothing to show, without waiting for popups in the
    // queue.
    if (!HasRewards(sources))
        return options.onComplete();
    // Asked now, while the source itself is at hand; the queue holds KeptRewardSource objects
    // instead of the caller's pointers.
    options.rewardSetData = ChooseRewardSetData(sources.front(), options.rewardSetData);
    waiting.push_back({{sources.begin(), sources.end()}, std::move(options)});
    ShowWaiting();
}

void RewardFlowManager::ShowWaiting() {
    // Goes on past requests that have nothing left to show, as these leave currentConfig null, and
    // stops once a popup is up.
    while (!currentConfig && !waiting.empty()) {
        // Taken out of the queue before it is shown, because Show can get back into this method
        // through OnShowingEnded and would otherwise start the same request again.
        const Showing next = std::move(waiting.front());
        waiting.pop_front();
        Show(next);
    }
}

void RewardFlowManager::Show(const Showing &showing) {
    const RewardShowOptions &options = showing.options;
    // An earlier popup may have shown these rewards by now.
    const RewardList shown = RewardsOf(showing.sources);
    if (shown.empty())
        return Guarded(options.onComplete);

    // A configuration passed by the caller is filled in place, not copied.
    const std::shared_ptr<Config> config =
        options.configOverride ? options.configOverride : NewDefaultRewardPopupConfig();
    config->SetRewards(shown);
    // The title comes from the options, else from the first source's display name. If both are
    // empty, the configuration keeps its own.
    const std::string title = options.title.empty() ? showing.sources.front().DisplayName.value_or("") : options.title;
    if (!title.empty())
        config->title = title;
    if (!options.subTitle.empty())
        config->subTitle = options.subTitle;
    SetRewardSetData(*config, options.rewardSetData);

    // The state and the watch are set before the popup is displayed, so that they are ready if it
    // ends during that call.
    currentConfig = config;
    onComplete = options.onComplete;
    watch.Begin(config, {this, [this](bool) { OnShowingEnded(); }});
    // If the popup was refused and this showing is still the current one, it is ended here, and
    // the watch is cancelled so that it can't end it a second time. If currentConfig has changed,
    // the showing is already over, and ending it again would hit the next one.
    if (!Services::Popup()->DisplayImmediate(config) && currentConfig == config) {
        watch.Cancel();
        OnShowingEnded();
    }
}

void RewardFlowManager::OnShowingEnded() {
    // Cleared before the callback, so that a ShowPopup call made there can start at once. For the
    // same reason onComplete is emptied before it runs: the new showing may store its own, which
    // must not be overwritten. ShowWaiting then does nothing if a popup is already up.
    currentConfig = nullptr;
    Guarded(std::exchange(onComplete, {}));
    ShowWaiting();
}

void RewardFlowManager::Describe(TypeDescription<RewardFlowManager> type) {
    type.Interface<IRewardFlowManager>().Constructor<EventService &>();
}
DESCRIBED_TYPE(RewardFlowManager, "Tarrowby.RewardFlowManager")

}
