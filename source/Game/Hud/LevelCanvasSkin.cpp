/*
 * Dresses the level's screen in a theme, and undresses it again. Wear() is the way in: it replaces
 * a null theme with an empty one, so that the same path both applies and removes pictures and
 * materials. Sprites are bound in the portrait and the landscape layout alike, so a turn of the
 * screen needs no new dressing. The chef is made of renderers, whose earlier look is recorded in
 * repainted before a change and put back before the next theme.
 */
#include "Game/Hud/LevelCanvasSkin.h"

#include "Game/Themes/LevelThemeData.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Can be called repeatedly, with any theme after any other, because each call sets or restores the
// parts anew.
void LevelCanvasSkin::Wear(const LevelCanvasThemeData *theme) {
    const LevelCanvasThemeData nothing;
    const LevelCanvasThemeData &look = theme ? *theme : nothing;
    DressChef(look);
    // The cards with the moves and the goals get the theme's pictures both or not at all: one in the season's colours
    // beside a usual one would look like a mistake.
    DressCards(look.movesSprite && look.goalsSprite ? look : nothing);
    for (Layout *layout : {&portrait, &landscape}) {
        layout->background.BindSprite(look.backgroundSprite.Get(), true);
        layout->monthlyTheme.BindSprite(look.monthlyThemeSprite.Get(), true);
        // Only a null theme gets here. A theme that merely lacks this picture is left to
        // BindSprite().
        if (Image *decoration = layout->monthlyTheme.GetImage(); decoration && !theme)
            decoration->SetEnabled(false);
    }
}

// Wear() passes the empty theme if either the moves or the goals picture is missing. A theme with
// a moves picture but no goals picture therefore loses its banners, counters and top background
// here too.
void LevelCanvasSkin::DressCards(const LevelCanvasThemeData &theme) {
    for (Layout *layout : {&portrait, &landscape}) {
        layout->moves.BindSprite(theme.movesSprite.Get());
        layout->goals.BindSprite(theme.goalsSprite.Get());
        layout->topBg.BindSprite(theme.topBgSprite.Get());
        layout->movesBanner.BindSprite(theme.movesBannerSprite.Get());
        layout->goalsBanner.BindSprite(theme.goalsBannerSprite.Get());
        layout->counter.BindSprite(theme.counterSprite.Get());
        layout->ruloTopHud.BindSprite(theme.ruloTopHudBG.Get());
    }
    landscapeCounter.BindSprite(theme.landscapeCounterSprite.Get());
    landscapeCounterTop.BindSprite(theme.landscapeCounterTopSprite.Get());
}

void LevelCanvasSkin::DressChef(const LevelCanvasThemeData &theme) {
    // Restoring comes first, and the exchange empties the list. Otherwise, Repaint() would record
    // the last theme's materials as the original ones. If one theme paints the hat and the next
    // doesn't, the hat returns to its designed material here.
    for (const Repainted &before : std::exchange(repainted, {})) {
        before.renderer->SetSharedMaterial(before.material.Get());
        before.renderer->SetOverrides(before.overrides);
    }
    for (const Ref<Renderer> &piece : chefBodyPieces)
        Repaint(piece, theme.chefBody);
    for (const Ref<Renderer> &piece : chefOtherPieces)
        Repaint(piece, theme.chefOther);
    Repaint(chefHat, theme.chefHat);
    Repaint(chefBowtie, theme.chefBowtie);
    // The bowtie also gets the texture through its overrides, added to those that it has already.
    // This is why Repainted keeps the overrides along with the material.
    if (chefBowtie && theme.chefBowtie) {
        MaterialProperties overrides = chefBowtie->Overrides();
        overrides.Set("_MainTex", Ref<Texture>(theme.chefBowtie->GetTexture("_MainTex")));
        chefBowtie->SetOverrides(std::move(overrides));
    }
}

// Without a material, the piece is neither changed nor recorded, so it keeps the look that
// DressChef() has just restored.
void LevelCanvasSkin::Repaint(const Ref<Renderer> &renderer, const Ref<Material> &material) {
    if (!renderer || !material)
        return;
    // Has to be recorded before the material is replaced in the next step.
    repainted.push_back({renderer, renderer->SharedMaterial(), renderer->Overrides()});
    renderer->SetSharedMaterial(material.Get());
}

void LevelCanvasSkin::Layout::Describe(TypeDescription<Layout> type) {
    type.Fields<&Layout::background, &Layout::monthlyTheme, &Layout::moves, &Layout::goals, &Layout::topBg,
                &Layout::movesBanner, &Layout::goalsBanner, &Layout::counter, &Layout::ruloTopHud>();
}
// Leaves out repainted, which DressChef() fills at run time.
void LevelCanvasSkin::Describe(TypeDescription<LevelCanvasSkin> type) {
    type.Fields<&LevelCanvasSkin::portrait, &LevelCanvasSkin::landscape, &LevelCanvasSkin::landscapeCounter,
                &LevelCanvasSkin::landscapeCounterTop, &LevelCanvasSkin::chefBowtie, &LevelCanvasSkin::chefHat,
                &LevelCanvasSkin::chefBodyPieces, &LevelCanvasSkin::chefOtherPieces>();
}

}
