#pragma once

#include "Game/LiveEvents/Flyer/ModularFlyerAssets.h"
#include "Game/LiveEvents/Flyer/ModularFlyerGemModel.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

// The parts that a flyer's popup and badge share.
namespace Tarrowby {

// Translates the key. An empty key gives an empty text.
template <typename... Arguments>
std::string TextOfFlyer(std::string_view key, const Arguments &...arguments) {
    return key.empty() ? "" : Norvex::Services::Translation()->Translate(key, arguments...);
}

// The small picture with a text, on the popup and on the badge.
struct ModularFlyerToken {
    struct Look {
        Sprite *sprite = nullptr;
        Vector2 position;
        float fontSize = 0;
        AnimationClip *clip = nullptr;
        bool hasText = false;
        std::string text;
    };
    // Hides the token if it has neither picture nor text.
    void Show(const Look &look) const;

    static void Describe(TypeDescription<ModularFlyerToken> type);

    Ref<SceneObject> sceneObject;
    Ref<Image> image;
    Ref<Label> text;
    Ref<ClipPlayer> animation;
};

}
