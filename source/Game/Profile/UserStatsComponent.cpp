/*
 * Fills the statistics of the achievements panel with the player's progress and counts. Binding
 * runs RefreshView, which writes the rows about islands, levels, medals and climbs, and then goes
 * on to OnScrolledInto for hint words, bingo and keno. Numbers are written at once, whereas icons
 * are loaded and reach their images in a callback. The rows of bingo and keno also depend on a
 * feature bundle, and it is that callback that makes them visible. A label or image that isn't set
 * is skipped.
 */
#include "Game/Profile/UserStatsComponent.h"

#include "Game/Player/IGoldMedalProgression.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Assets/FeatureService.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

// The User service and its Stats component must both exist before this is called.
static const Stats &OwnStats() { return *ServiceRef<User>()->GetComponent<Stats>(); }

static void ShowNumber(const Ref<Label> &label, int32_t number) {
    if (label)
        label->SetText(ToText(number));
}

// Null without the manager, so callers can leave out a world with a single test.
static ILevelProgression *ProgressIn(int32_t worldType) {
    const ServiceRef<ILevelProgressionManager> worlds;
    return worlds ? worlds->GetModel(worldType) : nullptr;
}

void UserStatsComponent::RefreshView() {
    RefreshIslandsCompletedStat();
    RefreshLevelsCompletedStat();
    RefreshGoldMedalsEarnedStat();
    RefreshBiscaneClimbTiersWinsStat();
    RefreshBiscaneClimbChampionTiersWinsStat();
    OnScrolledInto();
}

void UserStatsComponent::OnScrolledInto() {
    RefreshHintWordsState();
    RefreshBingoV2State();
    RefreshKenoState();
}

// The player's current island is counted as completed only once he has won the last level of all.
void UserStatsComponent::RefreshIslandsCompletedStat() const {
    const ServiceRef<User> user;
    // The manager serves only as a sign that progress is known. The number itself comes from the
    // user, who isn't read without it. On island 5 the label shows 4, or 5 once IsEOC() holds.
    const bool isKnown = bool(ServiceRef<ILevelProgressionManager>());
    ShowNumber(islandsCompletedText, isKnown ? user->UnlockedEpisode() - (user->IsEOC() ? 0 : 1) : 0);
}

void UserStatsComponent::RefreshLevelsCompletedStat() const {
    int32_t completed = 0;
    // The unlocked level is still to be won, so it doesn't count until IsEOC() holds.
    if (const ILevelProgression *map = ProgressIn(WorldType::DEFAULT))
        completed += map->UnlockedLevel() - (ServiceRef<User>()->IsEOC() ? 0 : 1);
    // Here one is subtracted in any case. With level 120 unlocked on the map and level 8 in the
    // run, the sum is 119 + 7 = 126, or 127 once IsEOC() holds.
    if (const ILevelProgression *run = ProgressIn(WorldType::RAINBOW_RUN))
        completed += run->UnlockedLevel() - 1;
    ShowNumber(levelsCompletedText, completed);
}

// Without the manager the label keeps its old text, while the two methods above write 0.
void UserStatsComponent::RefreshGoldMedalsEarnedStat() const {
    if (!ServiceRef<ILevelProgressionManager>())
        return;
    int32_t medals = 0;
    for (const int32_t world : {WorldType::DEFAULT, WorldType::RAINBOW_RUN}) {
        // The cast gives null both for a missing model and for one that has no medals, so such a
        // world adds nothing.
        if (auto *progress = dynamic_cast<IGoldMedalProgression *>(ProgressIn(world)))
            medals += progress->GoldMedalData().GoldMedalCount();
    }
    ShowNumber(goldMedalsEarnedText, medals);
}

void UserStatsComponent::RefreshBiscaneClimbTiersWinsStat() {
    LoadIcon(regularBiscane, {regularBiscaneImage});
    ShowNumber(biscaneClimbTiersWinsText, OwnStats().BiscaneClimbTiersWins());
}

void UserStatsComponent::RefreshBiscaneClimbChampionTiersWinsStat() {
    // The icon is loaded once and put into every image of the list. No row is passed, so its
    // visibility isn't touched.
    LoadIcon(championBiscane, championBiscaneImages);
    ShowNumber(biscaneClimbChampionWinsText, OwnStats().BiscaneClimbChampionWins());
}

void UserStatsComponent::RefreshHintWordsState() {
    LoadIcon(hintwordsToken, {hintwordsStatImage});
    ShowNumber(hintWordsEarnedText, OwnStats().HintWordCount());
}

// Also false without the feature service, which hides the rows that depend on it.
static bool IsBundleReady(const std::string &name) {
    const ServiceRef<FeatureService> features;
    return features && features->IsBundleOnlyFeatureReady(name, false);
}

void UserStatsComponent::RefreshBingoV2State() {
    RefreshGatedRow(IsBundleReady("BingoV2"), bingoV2CompletionCountText, OwnStats().BingoV2BingosCompleted(),
                    bingoV2BadgeIconSprite, bingoV2Icon, bingoV2StatsObject);
}

void UserStatsComponent::RefreshKenoState() {
    // Asked once, so that both rows of keno follow the same answer.
    const bool isReady = IsBundleReady("Keno");
    RefreshGatedRow(isReady, kenoCardsSubmittedText, OwnStats().KenoCardsSubmitted(), kenoCardsSubmittedIconSprite,
                    kenoCardsSubmittedIcon, kenoCardsSubmittedStatsObject);
    RefreshGatedRow(isReady, kenoMatchesMadeText, OwnStats().KenoMatchesMade(), kenoMatchesMadeIconSprite,
                    kenoMatchesMadeIcon, kenoMatchesMadeStatsObject);
}

// Hides the row at once if the feature isn't ready or the label is missing. Otherwise it doesn't
// show the row itself, but leaves that to LoadIcon, so the number may be written while the row is
// still hidden.
void UserStatsComponent::RefreshGatedRow(bool isReady, const Ref<Label> &text, int32_t value, const WeakReference &icon,
                                         const Ref<Image> &image, const Ref<SceneObject> &row) {
    if (isReady && text) {
        LoadIcon(icon, {image}, row);
        ShowNumber(text, value);
    } else if (row) {
        row->SetActive(false);
    }
}

void UserStatsComponent::LoadIcon(const WeakReference &icon, const std::vector<Ref<Image>> &images,
                                  const Ref<SceneObject> &row) {
    // With an empty reference nothing is loaded, and a row that was hidden stays hidden.
    if (icon.IsEmpty())
        return;
    // The images and the row are captured by value, because the caller's list may be gone when the
    // sprite arrives.
    const auto onLoaded = [images, row](const Ref<Sprite> &sprite) {
        // Without a sprite, the old images and the state of the row are kept.
        if (!sprite)
            return;
        if (row)
            row->SetActive(true);
        for (const Ref<Image> &image : images) {
            if (image)
                image->SetSprite(sprite.Get());
        }
    };
    Services::Asset()->Load<Sprite>(icon)->WithValue({this, onLoaded});
}

void AchievementsPanelComponent::OnCreated() {
    constexpr float inBrowsers = 25;
    // Elsewhere the scroll view keeps its own sensitivity and isn't touched. In a browser,
    // scrollRect must be set.
    if (Platform::IsWeb)
        scrollRect->SetScrollSensitivity(inBrowsers);
}

void UserStatsComponent::Describe(TypeDescription<UserStatsComponent> type) {
    using Self = UserStatsComponent;
    // The methods above never assign these fields. All of them are listed here, so a new label or
    // icon belongs in this list as well as in the header.
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::islandsCompletedText, &Self::levelsCompletedText, &Self::goldMedalsEarnedText,
                &Self::biscaneClimbTiersWinsText, &Self::biscaneClimbChampionWinsText, &Self::regularBiscane,
                &Self::championBiscane, &Self::regularBiscaneImage, &Self::championBiscaneImages,
                &Self::hintWordsEarnedText, &Self::hintwordsToken, &Self::hintwordsStatImage,
                &Self::bingoV2CompletionCountText, &Self::bingoV2BadgeIconSprite, &Self::bingoV2Icon,
                &Self::bingoV2StatsObject, &Self::kenoCardsSubmittedText, &Self::kenoCardsSubmittedIconSprite,
                &Self::kenoCardsSubmittedIcon, &Self::kenoCardsSubmittedStatsObject, &Self::kenoMatchesMadeText,
                &Self::kenoMatchesMadeIconSprite, &Self::kenoMatchesMadeIcon, &Self::kenoMatchesMadeStatsObject>();
}
void AchievementsPanelComponent::Describe(TypeDescription<AchievementsPanelComponent> type) {
    type.Base<Component>().Fields<&AchievementsPanelComponent::scrollRect>();
}
DESCRIBED_TYPE(UserStatsComponent, "Tarrowby.UserStatsComponent")
DESCRIBED_TYPE(AchievementsPanelComponent, "Tarrowby.AchievementsPanelComponent")

}
