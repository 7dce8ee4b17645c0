#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Text/Label.h"

// The achievements' panel of the profile page.
namespace Tarrowby {

// Shows how much the player has done since he began. The row of a feature is hidden without the feature, and until its
// icon has been loaded.
class UserStatsComponent final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override { RefreshView(); }
    void Unbind() override {}
    void RefreshView();
    // Updates only the statistics that can change while the map is open.
    void OnScrolledInto();

    static void Describe(TypeDescription<UserStatsComponent> type);

private:
    void RefreshIslandsCompletedStat() const;
    void RefreshLevelsCompletedStat() const;
    void RefreshGoldMedalsEarnedStat() const;
    void RefreshBiscaneClimbTiersWinsStat();
    void RefreshBiscaneClimbChampionTiersWinsStat();
    void RefreshHintWordsState();
    void RefreshBingoV2State();
    void RefreshKenoState();
    // Shows the icon in the images once it has been loaded, and then also the row, if one is given.
    void LoadIcon(const WeakReference &icon, const std::vector<Ref<Image>> &images, const Ref<SceneObject> &row = {});
    void RefreshGatedRow(bool isReady, const Ref<Label> &text, int32_t value, const WeakReference &icon,
                         const Ref<Image> &image, const Ref<SceneObject> &row);

    Ref<Label> islandsCompletedText;
    Ref<Label> levelsCompletedText;
    Ref<Label> goldMedalsEarnedText;
    Ref<Label> biscaneClimbTiersWinsText;
    Ref<Label> biscaneClimbChampionWinsText;
    WeakReference regularBiscane;
    WeakReference championBiscane;
    Ref<Image> regularBiscaneImage;
    std::vector<Ref<Image>> championBiscaneImages;
    Ref<Label> hintWordsEarnedText;
    WeakReference hintwordsToken;
    Ref<Image> hintwordsStatImage;
    Ref<Label> bingoV2CompletionCountText;
    WeakReference bingoV2BadgeIconSprite;
    Ref<Image> bingoV2Icon;
    Ref<SceneObject> bingoV2StatsObject;
    Ref<Label> kenoCardsSubmittedText;
    WeakReference kenoCardsSubmittedIconSprite;
    Ref<Image> kenoCardsSubmittedIcon;
    Ref<SceneObject> kenoCardsSubmittedStatsObject;
    Ref<Label> kenoMatchesMadeText;
    WeakReference kenoMatchesMadeIconSprite;
    Ref<Image> kenoMatchesMadeIcon;
    Ref<SceneObject> kenoMatchesMadeStatsObject;
};

// The panel of the achievements. In a browser, the mouse wheel scrolls it in smaller steps.
class AchievementsPanelComponent final : public Component {
public:
    static void Describe(TypeDescription<AchievementsPanelComponent> type);

private:
    void OnCreated() override;

    Ref<ScrollView> scrollRect;
};

}
