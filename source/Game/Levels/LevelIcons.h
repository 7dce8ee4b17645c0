#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Image.h"

namespace Hostside {
class Label;
}

// What screens tell of the level that is about to be played.
namespace Tarrowby {

// The icon of a difficult level. Hidden for normal ones.
class DifficultyIcon final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}
    // The difficulty in the player's language. After a level without a difficulty, this is still the last text.
    const std::string &LevelDifficultyText() const { return levelDifficultyText; }

    static void Describe(TypeDescription<DifficultyIcon> type);

private:
    Ref<Image> difficultyIconImage;
    // Hard, extreme and ultra.
    std::array<Ref<Sprite>, 3> difficultyIconSprites;
    // If true, hides the image's whole object instead of the image alone.
    bool useObjectForVisibility = false;

    std::string levelDifficultyText;
};

// Shown if the level is going to explain a piece that goes off at a tap.
class BreakerUpdateIcon final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<BreakerUpdateIcon> type);

private:
    Ref<Image> breakerUpdateIconImage;
    Ref<Label> breakerUpdateText;
    std::string breakerUpdateLocKey;
};

}
