/*
 * Collects the holes for a tutorial's overlay and sends them, with the look of the overlay, as
 * events. The base classes turn configured ids, and for the older overlay also board tiles, into
 * cutouts, and each Run fills one event from them. No Run here completes its step: the callback
 * goes along in the event, and whoever handles the event has to call it.
 */
#include "Game/Tutorials/OverlayTutorialCommands.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Tutorials/TutorialComponents.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Only the commands in this source use the template, so it can be defined here. A subclass
// elsewhere that calls it would need the definition in the header.
template <typename Cutout>
std::vector<Ref<Cutout>> ComponentCutoutsCommand::ComponentCutouts(const Call &call) const {
    std::vector<Ref<Cutout>> cutouts;
    for (const Norvex::ComponentDataId &id : call.Choose(cutoutComponentsPortrait, cutoutComponentsLandscape)) {
        // An id is skipped if its component isn't found or isn't the kind of cutout asked for.
        // With three ids of which the second fails, the list holds the first and the third, in
        // that order.
        if (const auto cutout = dynamic_cast<Cutout *>(call.tutorialManager.GetComponent(id.Id())))
            cutouts.emplace_back(cutout);
    }
    return cutouts;
}

std::vector<Ref<Norvex::ITutorialCutout>> TileCutoutsCommand::Cutouts(const Call &call) {
    std::vector<Ref<Norvex::ITutorialCutout>> cutouts = ComponentCutouts<Norvex::ITutorialCutout>(call);
    if (!tileCutouts.empty()) {
        // The member keeps the tiles alive after Run has returned. The next run with tiles
        // replaces them and destroys these, so a cutout from here must not be kept beyond that.
        tiles = std::make_unique<BoardTilesTutorialCutout>(tileCutouts);
        cutouts.emplace(cutouts.begin(), tiles.get());
    }
    return cutouts;
}

// Calling onComplete here as well would end the step twice.
void ShowOverlayTutorialCommand::Run(const Call &call) {
    Norvex::ShowTutorialOverlay event;
    event.cutouts = Cutouts(call);
    event.sortingLayerName = sortingLayerName;
    event.useCustomOverlayColor = useCustomOverlayColor;
    event.customOverlayColor = customOverlayColor;
    event.onComplete = call.onComplete;
    call.eventService.Dispatch(event);
}

void UpdateTutorialOverlayCutoutsCommand::Run(const Call &call) {
    Norvex::UpdateTutorialOverlayCutouts event;
    event.ClearOlderCutouts = clearOlderCutouts;
    // Cutouts holds only what this command names. Whether earlier holes stay is left to the flag
    // above.
    event.NewCutouts = Cutouts(call);
    event.onComplete = call.onComplete;
    call.eventService.Dispatch(event);
}

// Asks for the other cutout interface, so a component that implements only ITutorialCutout is left
// out here without a message.
void ShowOverlayV2TutorialCommand::Run(const Call &call) {
    Norvex::ShowTutorialOverlayV2 event;
    event.cutouts = ComponentCutouts<Norvex::ITutorialCutoutV2>(call);
    event.sortingLayerName = sortingLayerName;
    event.onComplete = call.onComplete;
    call.eventService.Dispatch(event);
}

void UpdateTutorialOverlayV2CutoutsCommand::Run(const Call &call) {
    Norvex::UpdateTutorialOverlayV2Cutouts event;
    event.ClearOlderCutouts = clearOlderCutouts;
    event.NewCutouts = ComponentCutouts<Norvex::ITutorialCutoutV2>(call);
    event.onComplete = call.onComplete;
    call.eventService.Dispatch(event);
}

void ComponentCutoutsCommand::Describe(TypeDescription<ComponentCutoutsCommand> type) {
    using Self = ComponentCutoutsCommand;
    type.Base<BaseTutorialCommand>().Fields<&Self::cutoutComponentsPortrait, &Self::cutoutComponentsLandscape>();
}
// Each level describes just its own fields and names its base, so a field added to a base class
// reaches the commands below it without changes there.
void TileCutoutsCommand::Describe(TypeDescription<TileCutoutsCommand> type) {
    type.Base<ComponentCutoutsCommand>().Fields<&TileCutoutsCommand::tileCutouts>();
}
void ShowOverlayTutorialCommand::Describe(TypeDescription<ShowOverlayTutorialCommand> type) {
    type.Base<TileCutoutsCommand>()
        .Fields<&ShowOverlayTutorialCommand::sortingLayerName, &ShowOverlayTutorialCommand::useCustomOverlayColor,
                &ShowOverlayTutorialCommand::customOverlayColor>();
}
void UpdateTutorialOverlayCutoutsCommand::Describe(TypeDescription<UpdateTutorialOverlayCutoutsCommand> type) {
    type.Base<TileCutoutsCommand>().Fields<&UpdateTutorialOverlayCutoutsCommand::clearOlderCutouts>();
}
void ShowOverlayV2TutorialCommand::Describe(TypeDescription<ShowOverlayV2TutorialCommand> type) {
    type.Base<ComponentCutoutsCommand>().Fields<&ShowOverlayV2TutorialCommand::sortingLayerName>();
}
void UpdateTutorialOverlayV2CutoutsCommand::Describe(TypeDescription<UpdateTutorialOverlayV2CutoutsCommand> type) {
    type.Base<ComponentCutoutsCommand>().Fields<&UpdateTutorialOverlayV2CutoutsCommand::clearOlderCutouts>();
}
// Only the commands that can be used in a step are registered. Their two base classes have no
// names of their own.
DESCRIBED_TYPE(ShowOverlayTutorialCommand, "Tarrowby.ShowOverlayTutorialCommand")
DESCRIBED_TYPE(UpdateTutorialOverlayCutoutsCommand, "Tarrowby.UpdateTutorialOverlayCutoutsCommand")
DESCRIBED_TYPE(ShowOverlayV2TutorialCommand, "Tarrowby.ShowOverlayV2TutorialCommand")
DESCRIBED_TYPE(UpdateTutorialOverlayV2CutoutsCommand, "Tarrowby.UpdateTutorialOverlayV2CutoutsCommand")

}
