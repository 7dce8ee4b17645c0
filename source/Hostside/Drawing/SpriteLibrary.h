#pragma once

#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/Component.h"

#include <map>

namespace Hostside {

// One costume of a figure: its sprites by part and pose. Missing ones come from the costume that it is based on.
//
//     { "type": "SpriteLibraryAsset", "basedOn": "chef/Usual", "categories": { "Hat": { "Rest": "autumn/hat" } } }
class SpriteLibraryAsset final : public DataAsset {
public:
    // Null if there is no such sprite.
    Sprite *GetSprite(const std::string &category, const std::string &label) const;

    static void Describe(TypeDescription<SpriteLibraryAsset> type);

private:
    Ref<SpriteLibraryAsset> basedOn;
    std::map<std::string, std::map<std::string, Ref<Sprite>>> categories;
};

// Provides the sprites for all SpriteResolvers on and below its object.
class SpriteLibrary final : public Component {
public:
    SpriteLibraryAsset *Asset() const { return asset.Get(); }
    void SetAsset(SpriteLibraryAsset *newAsset);

    void OnFieldsChanged() override;
    static void Describe(TypeDescription<SpriteLibrary> type);

private:
    Ref<SpriteLibraryAsset> asset;
};

// Shows a sprite of the nearest library on the Image or SpriteRenderer of its object. If the library has no such
// sprite, the picture stays.
class SpriteResolver final : public Component {
public:
    void SetLabel(const std::string &newLabel);
    void Resolve();

    void OnFieldsChanged() override { Resolve(); }
    static void Describe(TypeDescription<SpriteResolver> type);

protected:
    void OnEnabled() override { Resolve(); }

private:
    std::string category;
    std::string label;
};

// Shows the sprite on the object's image or sprite renderer, whichever it has.
void ShowSpriteOn(const ComponentAccess &object, Sprite *sprite);

}

using namespace Hostside;
