#pragma once

#include "Game/Themes/UIDifficultySkinConfig.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"

namespace Hostside {
class Image;
class Label;
class SpriteRenderer;
class TwoColorGradient;
}

// The screens around a level change their colours with its difficulty. Each skin colours one thing, or leaves it as it
// is if the world has no colour for it.
namespace Tarrowby {

class DifficultyIcon;

// Calls RefreshOnBind for the chosen level when it is bound, and again when the world changes.
class BaseUIDifficultySkinComponent : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override;
    virtual void RefreshOnBind(int32_t currentDifficultyIndicator) = 0;

    static void Describe(TypeDescription<BaseUIDifficultySkinComponent> type);

protected:
    using ColorUI = UIDifficultyColorOptions::ColorUI;

    // Null for a world without skins.
    static const UIDifficultyColorOptions *TryGetCurrentWorldTypeColorOptions(int32_t difficulty);
    static std::optional<Color> TryGetColor(int32_t difficulty, ColorUI element);

private:
    void Refresh();
    Norvex::BusHandlers handlers;
};

class ColorDifficultySkinComponent final : public BaseUIDifficultySkinComponent {
public:
    void RefreshOnBind(int32_t currentDifficultyIndicator) override;
    static void Describe(TypeDescription<ColorDifficultySkinComponent> type);

private:
    Ref<SpriteRenderer> spriteRenderer;
    ColorUI colorUI = ColorUI::Default;
};

class ColorUIDifficultySkinComponent : public BaseUIDifficultySkinComponent {
public:
    void RefreshOnBind(int32_t currentDifficultyIndicator) override;
    static void Describe(TypeDescription<ColorUIDifficultySkinComponent> type);

private:
    Ref<Image> image;
    ColorUI colorUI = ColorUI::Default;
};

class GradientUIDifficultySkinComponent final : public BaseUIDifficultySkinComponent {
public:
    void RefreshOnBind(int32_t currentDifficultyIndicator) override;
    static void Describe(TypeDescription<GradientUIDifficultySkinComponent> type);

private:
    Ref<TwoColorGradient> gradient;
};

class TextUIDifficultySkinComponent final : public BaseUIDifficultySkinComponent {
public:
    void RefreshOnBind(int32_t currentDifficultyIndicator) override;
    static void Describe(TypeDescription<TextUIDifficultySkinComponent> type);

private:
    Ref<Label> text;
    ColorUI textColorUi = ColorUI::Default;
    bool colorText = false;
    bool useTitleMaterial = false;
};

class PlayButtonUIDifficultySkinComponent final : public BaseUIDifficultySkinComponent {
public:
    void RefreshOnBind(int32_t currentDifficultyIndicator) override;
    void ApplyColorOptions(const UIDifficultyColorOptions &colorOptions) const;
    static void Describe(TypeDescription<PlayButtonUIDifficultySkinComponent> type);

private:
    void Wear(int32_t difficulty) const;

    Ref<TwoColorGradient> frameuiGradient;
    Ref<TwoColorGradient> centeruiGradient;
    Ref<Image> playButtonFrameImage;
    Ref<Image> playButtonCenterImage;
    // If true, the colours are those of the next level to play, not of the level that was chosen last.
    bool loadLevelDefinition = false;
};

// For objects that are made while their screen is already shown: binds their skins, and names the difficulty in a
// banner.
class UIDifficultySkinUpdater final : public Component {
public:
    // Binds the skins in every frame for a short while, as animations set colours too.
    void StartUiSkinColorRoutine();
    void StopUiSkinColorRoutine() { routine.Stop(); }
    void ColorUi() const;
    void SetupDifficultyBanner() const;

    static void Describe(TypeDescription<UIDifficultySkinUpdater> type);

protected:
    void OnCreated() override { SetupDifficultyBanner(); }
    void OnEnabled() override;

private:
    Routine ColorForAWhile();

    bool isAnimated = false;
    float timeToLoop = 0.1f;
    std::vector<Ref<BaseUIDifficultySkinComponent>> uiDifficultySkins;
    Ref<SceneObject> difficultyObj;
    Ref<DifficultyIcon> difficultyIcon;
    Ref<Label> difficultyLevelLabel;

    Routine routine;
};

}
