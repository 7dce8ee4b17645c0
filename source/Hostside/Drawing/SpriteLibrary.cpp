/*
 * Chooses sprites by category and label and shows them on objects. A change to a library makes the
 * resolvers below it run Resolve again, as does a new label on a single resolver. Resolve takes
 * the asset of the nearest library, asks it for the sprite and passes that to ShowSpriteOn.
 */
#include "Hostside/Drawing/SpriteLibrary.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Hostside {

Sprite *SpriteLibraryAsset::GetSprite(const std::string &category, const std::string &label) const {
    // A limit, since files may be based on each other in a circle.
    constexpr int deepest = 8;
    const SpriteLibraryAsset *library = this;
    // Looks at this asset first and then at up to seven that it is based on. Two assets based on
    // each other are visited four times each before the search gives up.
    for (int depth = 0; library && depth < deepest; ++depth, library = library->basedOn.Get()) {
        const auto poses = library->categories.find(category);
        // An entry that exists ends the search even if its reference is null; the base is not
        // asked then.
        if (poses != library->categories.end() && poses->second.contains(label))
            return poses->second.at(label).Get();
    }
    return nullptr;
}

void SpriteLibrary::SetAsset(SpriteLibraryAsset *newAsset) {
    asset = newAsset;
    OnFieldsChanged();
}

void SpriteLibrary::OnFieldsChanged() {
    // Each resolver looks up its own nearest library, so one below a nested library still gets
    // that library's sprite.
    for (SpriteResolver *resolver : GetComponentsInChildren<SpriteResolver>(true))
        resolver->Resolve();
}

void SpriteResolver::SetLabel(const std::string &newLabel) {
    label = newLabel;
    Resolve();
}

void SpriteResolver::Resolve() {
    const SpriteLibrary *library = GetComponentInParent<SpriteLibrary>(true);
    if (!library || !library->Asset())
        return;
    if (Sprite *sprite = library->Asset()->GetSprite(category, label))
        ShowSpriteOn(*this, sprite);
}

void ShowSpriteOn(const ComponentAccess &object, Sprite *sprite) {
    // An Image takes precedence if the object has both.
    if (Image *image = object.GetComponent<Image>())
        image->SetSprite(sprite);
    else if (SpriteRenderer *renderer = object.GetComponent<SpriteRenderer>())
        renderer->SetSprite(sprite);
}

void SpriteLibraryAsset::Describe(TypeDescription<SpriteLibraryAsset> type) {
    type.Base<DataAsset>().Fields<&SpriteLibraryAsset::basedOn, &SpriteLibraryAsset::categories>();
}
void SpriteLibrary::Describe(TypeDescription<SpriteLibrary> type) {
    type.Base<Component>().Fields<&SpriteLibrary::asset>().Methods<&SpriteLibrary::SetAsset>();
}
void SpriteResolver::Describe(TypeDescription<SpriteResolver> type) {
    using Self = SpriteResolver;
    type.Base<Component>().Fields<&Self::category, &Self::label>().Methods<&Self::SetLabel>();
}

DESCRIBED_TYPE(SpriteLibraryAsset, "Hostside.SpriteLibraryAsset")
DESCRIBED_TYPE(SpriteLibrary, "Hostside.SpriteLibrary")
DESCRIBED_TYPE(SpriteResolver, "Hostside.SpriteResolver")

}
