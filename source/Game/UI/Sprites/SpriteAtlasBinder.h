#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

// Registers atlases with the sprite service when its screen is shown. They stay registered.
class SpriteAtlasBinder final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<SpriteAtlasBinder> type);

private:
    std::vector<WeakReference> spriteAtlases;
};

}
