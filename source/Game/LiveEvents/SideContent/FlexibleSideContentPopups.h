#pragma once

#include "Game/Cards/PreLevelPopup.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentThemeParts.h"

namespace Tarrowby {

struct FlexibleSideContentStartPopupConfig : PlainEventPopupConfig<CanvasViewType::FLEXIBLE_SIDE_CONTENT_START> {
    enum class ScreenType : int32_t { Start, LoseEnd, WinEnd, OutOfTime };

    // Opens the popup at once, over whatever is open.
    static void Open(const std::string &eventId, ScreenType screen);

    static void Describe(TypeDescription<FlexibleSideContentStartPopupConfig> type);

    ScreenType screenType = ScreenType::Start;
};

struct FlexibleSideContentInfoPopupConfig : PlainEventPopupConfig<CanvasViewType::FLEXIBLE_SIDE_CONTENT_INFO> {
    static std::shared_ptr<FlexibleSideContentInfoPopupConfig> New(const std::string &eventId);
    static void Describe(TypeDescription<FlexibleSideContentInfoPopupConfig> type);
};

// Invites the player to side content, or shows that it has ended: won, lost or out of time.
class FlexibleSideContentStartPopup final : public BaseEventPopup<FlexibleSideContentStartPopupConfig>,
                                            public IPopUpDataSource {
public:
    using ScreenType = FlexibleSideContentStartPopupConfig::ScreenType;

    static constexpr std::string_view START_TEXT_KEY = "all_start_allcaps";
    static constexpr std::string_view CONTINUE_TEXT_KEY = "continue";

    void SetupScreen();
    // Leads into the side content or, if the popup shows that it has ended, claims the rewards and closes the event.
    void OnContinueButton();

    std::string GetPopupCd(std::string_view) const override { return "FlexibleSideContentGem StartPopup"; }

    static void Describe(TypeDescription<FlexibleSideContentStartPopup> type);

protected:
    void OnCreated() override;
    void Initialize() override;
    // Ignores the key while the player is at the event's own levels: he has to leave them with the popup's button.
    void OnAndroidBackButton() override;

private:
    void Set(bool crossOn, std::string_view descriptionKey, bool activeIcon, std::string_view buttonTextKey);
    void ApplyTheme(bool useActiveIcon);
    void OnThemeLoaded(const FlexibleSideContentThemeData *theme);
    void TransitionToStart(FlexibleSideContentGemModel &model);
    FlexibleSideContentGemModel *SideContent() const { return dynamic_cast<FlexibleSideContentGemModel *>(Model()); }
    bool IsAtStages() const;

    Ref<Label> buttonText;
    Ref<Image> backingImage;
    Ref<Image> titleBarImage;
    Ref<SceneObject> crossMark;
    Ref<Image> mainIconImage;
    Ref<Label> titleText;
    Ref<Label> descriptionText;
    // These two may be missing.
    Ref<FlexibleSideContentMainIcon> mainIcon;
    Ref<FlexibleSideContentTitle> titleBarPart;

    SideContentImage backing;
    SideContentImage titleBar;
    SideContentImage stageIcon;
    std::string originalTitle;
    bool showsCompletedIcon = false;
};

// Explains how side content works.
class FlexibleSideContentGemInfoPopup final : public BaseEventPopup<FlexibleSideContentInfoPopupConfig>,
                                              public IPopUpDataSource {
public:
    std::string GetPopupCd(std::string_view) const override { return "FlexibleSideContentGem InfoPopup"; }

    static void Describe(TypeDescription<FlexibleSideContentGemInfoPopup> type);

protected:
    void OnCreated() override;
    void Initialize() override;

private:
    void ApplyTheme();
    void OnThemeLoaded(const FlexibleSideContentThemeData *theme);
    FlexibleSideContentGemModel *SideContent() const { return dynamic_cast<FlexibleSideContentGemModel *>(Model()); }

    Ref<Image> instructionImage;
    SideContentImage instruction;
};

// The popup before each of the event's own levels, in the event's theme.
class FlexibleSideContentPreLevelPopup final : public PreLevelPopup {
public:
    void Display() override;

    static void Describe(TypeDescription<FlexibleSideContentPreLevelPopup> type);

protected:
    void OnCreated() override;

private:
    void ApplyTheme();
    void OnThemeLoaded(const FlexibleSideContentThemeData *theme);

    // Any of these images may be missing.
    Ref<Image> backgroundImage;
    Ref<Image> titleBarImage;
    Ref<Image> backingImage;

    SideContentImage background;
    SideContentImage titleBar;
    SideContentImage backing;
};

}
