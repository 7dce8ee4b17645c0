/*
 * Hands each atlas in its list to the sprite service on every Bind, without asking to hear when
 * the loads finish. If there is no sprite service, it does nothing.
 */
#include "Game/UI/Sprites/SpriteAtlasBinder.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Game/UI/Sprites/ISpriteService.h"

namespace Tarrowby {

void SpriteAtlasBinder::Bind() {
    const Norvex::ServiceRef<ISpriteService> spriteService;
    if (!spriteService)
        return;
    for (const WeakReference &atlas : spriteAtlases)
        spriteService->LoadAndRegisterSpriteAtlas(atlas);
}

void SpriteAtlasBinder::Describe(TypeDescription<SpriteAtlasBinder> type) {
    type.Base<Norvex::AbstractBindableComponent>().Fields<&SpriteAtlasBinder::spriteAtlases>();
}

DESCRIBED_TYPE(SpriteAtlasBinder, "Tarrowby.SpriteAtlasBinder")

}
