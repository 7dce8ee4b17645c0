/*
 * Looks up a sprite key in the sprite service. The class is defined wholly in this source file, so
 * code elsewhere can reach it only through a base class or its registered name.
 */
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/UI/Validators/ValidatorBases.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

using namespace Norvex;

// Valid if there is a sprite with this key.
class SpriteKeyValidator final : public StringValidator {
public:
    bool IsDataValid(const std::string &spriteKey) override {
        const auto sprites = FindService<ISpriteService>();
        // Without a sprite service, no key is valid.
        return sprites && sprites->ContainsKey(spriteKey);
    }

    static void Describe(TypeDescription<SpriteKeyValidator> type) { type.Base<StringValidator>(); }
};
DESCRIBED_TYPE(SpriteKeyValidator, "Tarrowby.SpriteKeyValidator")

}
