#pragma once

#include "Engine/UI/Pictures/RenderToSprite.h"

namespace Tarrowby {

class AvatarView;
class PetDefinition;

// A pet that lives in a popup. It may have to be loaded, so it can come later than the popup.
class RenderedPet final : public Target {
public:
    ~RenderedPet() override { EndLife(); }

    // In place of the one before. Without a renderer there is none. Calls back when it has come.
    void Show(const PetDefinition &pet, Norvex::RenderToSprite *newRenderer, const Action &onShown = {});
    // Its picture and the pet itself are given up.
    void Clear();

    // None until it has come.
    AvatarView *View() const { return view.Get(); }
    // It is there, or on its way.
    bool IsShown() const { return isShown; }

private:
    Ref<Norvex::RenderToSprite> renderer;
    Ref<AvatarView> view;
    bool isShown = false;
    uint32_t request = 0;
};

}
