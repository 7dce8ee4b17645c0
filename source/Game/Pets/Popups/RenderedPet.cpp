/*
 * Loads a pet's view and draws it with a renderer. Show and Clear share a counter that tells a
 * current view from one that comes too late.
 */
#include "Game/Pets/Popups/RenderedPet.h"

#include "Game/Pets/PetDefinition.h"
#include "Game/Pets/Wardrobe/PetAvatarViewOutfitComponent.h"

namespace Tarrowby {

void RenderedPet::Show(const PetDefinition &pet, Norvex::RenderToSprite *newRenderer, const Action &onShown) {
    Clear();
    renderer = newRenderer;
    isShown = bool(renderer);
    if (!renderer)
        return;
    const auto onReady = [this, current = request, onShown](AvatarView *newView) {
        if (current != request && newView)
            return newView->Discard();
        view = newView;
        if (!view)
            return;
        PetAvatarViewOutfitComponent::Dress(*view);
        view->DrawInto(*renderer);
        onShown();
    };
    pet.InstantiateTemplateAndGetAvatarView(*renderer->GetTransform(), {this, onReady});
}

void RenderedPet::Clear() {
    // Outdates a load that is still running: a view asked for under 4 is discarded once this is 5.
    ++request;
    isShown = false;
    if (view && renderer)
        renderer->UnloadSubject(Norvex::SpriteUnloadType::FreeMemoryAndDestroySubject);
    view = nullptr;
}

}
