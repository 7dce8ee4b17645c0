#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Image.h"

namespace Hostside {
class Label;
}

// What screens tell of the level that is about to be played.
namespace Tarrowby {

// Seen for all levels but the normal ones.
class DifficultyIcon final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}
    // In the player's language; it stays from the last level that had one.
    const std::string &LevelDifficultyText() const { return levelDifficultyText; }

    static void Describe(TypeDescription<DifficultyIcon> type);

private:
    Ref<Image> difficultyIconImage;
    // Hard, extreme and ultra.
    std::array<Ref<Sprite>, 3> difficultyIconSprites;
    // The image's whole object comes and goes.
    bool useObjectForVisibility = false;

    std::string levelDifficultyText;
};

// Seen where the level will explain a piece that goes off at a tap.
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
