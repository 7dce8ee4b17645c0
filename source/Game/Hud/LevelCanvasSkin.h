#pragma once

#include "Game/Themes/ThemedImage.h"

#include "Hostside/Drawing/Renderer.h"

namespace Tarrowby {

class LevelCanvasThemeData;

// The parts of the level's screen that a theme dresses. Any of them may be missing.
class LevelCanvasSkin {
public:
    // Applies the theme. Parts that the theme leaves out look as designed; with null, all parts do.
    void Wear(const LevelCanvasThemeData *theme);

    static void Describe(TypeDescription<LevelCanvasSkin> type);

private:
    struct Layout {
        // These two may be switched off until a theme has a picture for them.
        ThemedImage background, monthlyTheme;
        ThemedImage moves, goals, topBg, movesBanner, goalsBanner, counter, ruloTopHud;
        static void Describe(TypeDescription<Layout> type);
    };
    struct Repainted {
        Ref<Renderer> renderer;
        Ref<Material> material;
        MaterialProperties overrides;
    };

    void DressCards(const LevelCanvasThemeData &theme);
    void DressChef(const LevelCanvasThemeData &theme);
    void Repaint(const Ref<Renderer> &renderer, const Ref<Material> &material);

    Layout portrait;
    Layout landscape;
    ThemedImage landscapeCounter;
    ThemedImage landscapeCounterTop;
    Ref<Renderer> chefBowtie;
    Ref<Renderer> chefHat;
    std::vector<Ref<Renderer>> chefBodyPieces;
    std::vector<Ref<Renderer>> chefOtherPieces;

    // The renderers as they were without a theme.
    std::vector<Repainted> repainted;
};

}
