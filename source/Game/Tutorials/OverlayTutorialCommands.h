#pragma once

#include "Game/Tutorials/BoardTilesTutorialCutout.h"

#include "Engine/UI/Tutorials/TutorialDefinition.h"
#include "Engine/UI/Tutorials/TutorialPopupData.h"
#include "Hostside/Drawing/SortingLayerName.h"

// The commands that shade the screen around what a step is about. Only the first kind of overlay knows tiles, and keeps
// the player's finger off the rest of the board.
namespace Tarrowby {

// Names parts of the interface. Those that are not on the screen are left out.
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

// Names tiles too.
class TileCutoutsCommand : public ComponentCutoutsCommand {
public:
    static void Describe(TypeDescription<TileCutoutsCommand> type);

protected:
    std::vector<Ref<Norvex::ITutorialCutout>> Cutouts(const Call &call);

private:
    std::vector<BoardTilesTutorialCutout::TileCutout> tileCutouts;

    // All who hear of the overlay only refer to it.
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
