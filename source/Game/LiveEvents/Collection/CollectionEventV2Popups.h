#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/Collection/CollectionV2ThemeTables.h"
#include "Game/LiveEvents/Collection/CollectionV2ViewDataBuilder.h"
#include "Game/UI/CanvasViewType.h"

namespace Tarrowby {

class ListView;

struct CollectionEventV2PopupConfig : PlainEventPopupConfig<WendalCanvasViewType::COLLECTION_V2> {
    static void Describe(TypeDescription<CollectionEventV2PopupConfig> type);

    // These three fields have no effect: the popup gets its tiers from the event.
    std::vector<Norvex::RewardModels> rewards;
    std::vector<std::string> giftbox;
    int32_t currentRewardIndex = 0;
};
using CollectionEventV2InfoPopupConfig = PlainEventPopupConfig<CanvasViewType::COLLECTION_V2_INFO>;

// The buttons and texts of the main popup.
class CollectionEventV2PopupView final : public Component {
public:
    struct ViewData {
        std::string Title;
        Material *TitleLetterMaterial = nullptr;
        std::string Body;
        Color RibbonColor = Color::White;
    };

    Signal<CollectionEventV2PopupView> PlayButtonClick;
    Signal<CollectionEventV2PopupView> XButtonClick;
    Signal<CollectionEventV2PopupView> InfoButtonClick;

    void Setup(const ViewData &viewData);

    static void Describe(TypeDescription<CollectionEventV2PopupView> type);

protected:
    void OnCreated() override;

private:
    Ref<Button> playButton;
    Ref<Button> xButton;
    Ref<Button> infoButton;
    Ref<Label> titleText;
    Ref<Label> bodyText;
    Ref<Image> ribbonImage;
};

// The main popup of a collection event. It shows the player's progress and the rewards of all tiers, and leads on to
// the next level.
class CollectionEventV2PopupViewController final : public BaseEventPopup<CollectionEventV2PopupConfig> {
public:
    void RefreshRewardPanel();
    void Play();
    void ShowToolTip(const Norvex::RewardModels &rewards, RectTransform *target);
    void OnInfoClick();
    void OnXButtonClick() { Close(); }
    void OnPlayButtonClick() { Play(); }

    static void Describe(TypeDescription<CollectionEventV2PopupViewController> type);

protected:
    void OnCreated() override;
    void Initialize() override;

private:
    // Null for an event of another kind, and once the event has ended.
    CollectionV2GemModel *Collection() const { return dynamic_cast<CollectionV2GemModel *>(Model()); }

    // The list of the tiers. Its rows are of the type "RewardTrackItem".
    Ref<ListView> track;
    Ref<CollectionEventV2PopupView> view;
    Ref<CollectionV2EventProgressBarView> progressBarView;
    Ref<ScriptableCollectionV2PopupThemeTable> scriptableCollectionV2PopupThemeTable;
    Ref<GenericRewardTooltip> rewardToolTip;

    std::unique_ptr<CollectionV2ViewDataBuilder> collectionV2ViewDataBuilder;
};

// Explains how a collection works.
class CollectionEventV2InfoPopup final : public BaseEventPopup<CollectionEventV2InfoPopupConfig> {
public:
    static constexpr std::string_view Step1GreenKey = "collection_info1_green";
    static constexpr std::string_view Step1BlueKey = "collection_info1_blue";
    static constexpr std::string_view Step2Key = "all_winLevels";
    static constexpr std::string_view Step3Key = "collection_info3";
    static constexpr std::string_view CtaKey = "all_tap_to_continue";

    void SetupTexts();
    void SetupVisuals();
    void ToggleDefaultBoard(bool isShown) { board->Host()->SetActive(isShown); }

    static void Describe(TypeDescription<CollectionEventV2InfoPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> titleText;
    Ref<Label> step1Text;
    Ref<Label> step2Text;
    Ref<Label> step3Text;
    Ref<Label> ctaText;
    Ref<ScriptableCollectionV2PopupThemeTable> scriptableCollectionV2PopupThemeTable;
    Ref<Image> ribbonImage;
    // Both images show the piece that is collected.
    Ref<Image> block1;
    Ref<Image> block2;
    // Shown if the event collects all variants of a piece, not only one.
    Ref<Image> board;

    Ref<CollectionV2GemModel> collectionV2GemModel;
    std::unique_ptr<CollectionV2ViewDataBuilder> collectionV2ViewDataBuilder;
};

}
