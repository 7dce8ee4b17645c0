/*
 * Turns the climb's models into texts, reward rows, clip playback and theme calls for its screens.
 * The functions keep no state between calls and work on what the caller passes in, plus the
 * services and the clock. Countdown texts take a remaining time in milliseconds, such as the one
 * RemainingInClimb works out.
 */
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"

#include "Game/Themes/EventThemeData.h"
#include "Game/Themes/IThemeService.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

using namespace Norvex;

std::string ClimbTitle(const IBiscaneClimbSubQuestModel &tier) {
    const bool isChampion = tier.SubQuestModelType() == BiscaneClimbSubQuestType::Champion;
    return Services::Translation()->Translate(isChampion ? "bclimb_tier4Title" : "bclimb_regTitle");
}

std::string ChampionClimbStartDate(const IBiscaneClimbSubQuestModel &champion) {
    return ToText(DateTime::FromUnixMilliseconds(champion.StartTimeMs()).ToLocal(), "MM/dd/yy");
}

// Whole days are rounded down, so 250,000,000 ms gives 2 days. From one day to just under two, a
// text without a number is used, so 100,000,000 ms takes that branch.
std::string ChampionClimbCountdown(int64_t milliseconds) {
    constexpr int64_t day = 86'400'000;
    if (milliseconds >= 2 * day)
        return Services::Translation()->Translate("bclimb_tier4CountDown", milliseconds / day);
    return milliseconds >= day ? Services::Translation()->Translate("bclimb_tier4CountDownSingle")
                               : TimeFormat::MillisecondsToStandardizedHumanReadable(milliseconds);
}

std::string TimeLeftInClimb(int64_t milliseconds) {
    return TimeFormat::MillisecondsToStdHumanReadableWithEnded(milliseconds);
}

int64_t RemainingInClimb(int64_t start, int64_t length) {
    // A time with start 1,000 and length 500 gives 0 at 1,700, not -200.
    return std::max<int64_t>(0, start + length - DateTimeUtil::GetUnixTimeInMilliseconds());
}

void ShowClimbRewards(const std::vector<Ref<RewardItem>> &items, const RewardModels &rewards) {
    for (size_t i = 0; i < items.size(); ++i) {
        // With four items and two rewards, items 0 and 1 are shown, and 2 and 3 are hidden.
        items[i]->Host()->SetActive(i < rewards.size());
        if (i >= rewards.size())
            continue;
        items[i]->SetupAndAutoDetectRewardType(rewards[i]);
        items[i]->UpdateView(true, RewardHolderView::RewardTextFormat::RewardFormatter);
    }
}

void PlayClimbClip(const Ref<ClipPlayer> &player, const Ref<AnimationClip> &clip) {
    if (!player || !clip)
        return;
    // StopClimbClip leaves the player disabled, so it has to be enabled again before it plays.
    player->SetEnabled(true);
    player->Stop();
    player->Play(player->AddClip(clip.Get())->Name());
}

void StopClimbClip(const Ref<ClipPlayer> &player) {
    if (!player)
        return;
    player->Stop();
    player->SetEnabled(false);
}

void DressClimb(const Target &viewer, std::function<void(const BiscaneClimbThemeData &theme)> dress) {
    const ServiceRef<IThemeService> themes;
    if (themes)
        themes->LoadThemeDataContainer<BiscaneClimbThemeData>(
            {&viewer, [dress = std::move(dress)](BiscaneClimbThemeData *theme) {
                 // The load can deliver null, in which case the caller's look stays as it is.
                 if (theme)
                     dress(*theme);
             }});
}

}
