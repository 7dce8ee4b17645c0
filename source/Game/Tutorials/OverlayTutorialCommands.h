#pragma once

#include "Game/Tutorials/BoardTilesTutorialCutout.h"

#include "Engine/UI/Tutorials/TutorialDefinition.h"
#include "Engine/UI/Tutorials/TutorialPopupData.h"
#include "Hostside/Drawing/SortingLayerName.h"

// The commands that shade the screen around what a tutorial step is about. Only those without V2 in their names can cut
// out tiles of the board. They block touches on all tiles that aren't cut out.
namespace Tarrowby {

// Makes holes in the overlay for parts of the interface. Parts that aren't on the screen get none.
class ComponentCutoutsCommand : public Norvex::BaseTutorialCommand {
public:
    static void Describe(TypeDescription<ComponentCutoutsCommand> type);

protected:
    template <typename Cutout>
    std::vector<Ref<Cutout>> ComponentCutouts(const Call &call) const;

private:
    std::vector<Norvex::ComponentDataId> cutoutComponentsPortrait;
    std::vector<Norvex::ComponentDataId> cutoutComponentsLandscape;
};

// Also cuts out tiles of the board.
class TileCutoutsCommand : public ComponentCutoutsCommand {
public:
    static void Describe(TypeDescription<TileCutoutsCommand> type);

protected:
    std::vector<Ref<Norvex::ITutorialCutout>> Cutouts(const Call &call);

private:
    std::vector<BoardTilesTutorialCutout::TileCutout> tileCutouts;

    // Owned here, since the overlay only refers to the tiles.
    std::unique_ptr<BoardTilesTutorialCutout> tiles;
};

class ShowOverlayTutorialCommand final : public TileCutoutsCommand {
public:
    static void Describe(TypeDescription<ShowOverlayTutorialCommand> type);

private:
    void Run(const Call &call) override;

    SortingLayerName sortingLayerName;
    bool useCustomOverlayColor = false;
    Color customOverlayColor = Color::Black;
};

class UpdateTutorialOverlayCutoutsCommand final : public TileCutoutsCommand {
public:
    static void Describe(TypeDescription<UpdateTutorialOverlayCutoutsCommand> type);

private:
    void Run(const Call &call) override;

    bool clearOlderCutouts = false;
};

class ShowOverlayV2TutorialCommand final : public ComponentCutoutsCommand {
public:
    static void Describe(TypeDescription<ShowOverlayV2TutorialCommand> type);

private:
    void Run(const Call &call) override;

    SortingLayerName sortingLayerName;
};

class UpdateTutorialOverlayV2CutoutsCommand final : public ComponentCutoutsCommand {
public:
    static void Describe(TypeDescription<UpdateTutorialOverlayV2CutoutsCommand> type);

private:
    void Run(const Call &call) override;

    bool clearOlderCutouts = false;
};

}
