#pragma once

#include "Engine/UI/Pictures/RenderToSprite.h"

namespace Tarrowby {

class AvatarView;
class PetDefinition;

// A pet that lives in a popup. It may have to be loaded, so it can come later than the popup.
class RenderedPet final : public Target {
public:
    ~RenderedPet() override { EndLife(); }

    // Shows the pet instead of an earlier one. Calls onShown once the pet has been loaded. Without a renderer no pet is
    // shown.
    void Show(const PetDefinition &pet, Norvex::RenderToSprite *newRenderer, const Action &onShown = {});
    // Destroys the pet and its picture.
    void Clear();

    // Null until the pet has been loaded.
    AvatarView *View() const { return view.Get(); }
    // Whether the pet is shown or being loaded.
    bool IsShown() const { return isShown; }

private:
    Ref<Norvex::RenderToSprite> renderer;
    Ref<AvatarView> view;
    bool isShown = false;
    uint32_t request = 0;
};

}
