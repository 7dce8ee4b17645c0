#include "Game/Pets/Popups/RenderedPet.h"

#include "Game/Pets/PetDefinition.h"

namespace Tarrowby {

void RenderedPet::Show(const PetDefinition &pet, Norvex::RenderToSprite *newRenderer) {
    Clear();
    renderer = newRenderer;
    isShown = bool(renderer);
    if (!renderer)
        return;
    const auto onReady = [this, current = request](AvatarView *newView) {
        if (current != request && newView)
            return newView->Discard();
        view = newView;
        if (view)
            view->DrawInto(*renderer);
    };
    pet.InstantiateTemplateAndGetAvatarView(*renderer->GetTransform(), {this, onReady});
}

void RenderedPet::Clear() {
    ++request;
    isShown = false;
    if (view && renderer)
        renderer->UnloadSubject(Norvex::SpriteUnloadType::FreeMemoryAndDestroySubject);
    view = nullptr;
}

}
