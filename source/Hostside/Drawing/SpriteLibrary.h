#pragma once

#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/Component.h"

#include <map>

namespace Hostside {

// One costume of a figure: its sprites by part and pose. What it lacks comes from the one that it is based on.
//
//     { "type": "SpriteLibraryAsset", "basedOn": "chef/Usual", "categories": { "Hat": { "Rest": "autumn/hat" } } }
class SpriteLibraryAsset final : public DataAsset {
public:
    // None where there is no such one.
    Sprite *GetSprite(const std::string &category, const std::string &label) const;

    static void Describe(TypeDescription<SpriteLibraryAsset> type);

private:
    Ref<SpriteLibraryAsset> basedOn;
    std::map<std::string, std::map<std::string, Ref<Sprite>>> categories;
};

// Dresses all resolvers on and below its object.
class SpriteLibrary final : public Component {
public:
    SpriteLibraryAsset *Asset() const { return asset.Get(); }
    void SetAsset(SpriteLibraryAsset *newAsset);

    void OnFieldsChanged() override;
    static void Describe(TypeDescription<SpriteLibrary> type);

private:
    Ref<SpriteLibraryAsset> asset;
};

// Shows a sprite of the nearest library on the image or sprite renderer beside it. Where the library has none, the
// picture stays.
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

// On whichever of the two the object has.
void ShowSpriteOn(const ComponentAccess &object, Sprite *sprite);

}

using namespace Hostside;
