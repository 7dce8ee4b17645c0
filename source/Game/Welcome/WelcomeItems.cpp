/*
 * Implements what tiles and banners have in common: keeping track of the shown model, joining the
 * section's binder, bringing back the template's own look and loading sprites. An item is
 * registered with its section from being enabled until it is disabled. As items are reused, the
 * look is recorded once per instance, and a sprite that arrives late is checked against the
 * current layout.
 */
#include "Game/Welcome/WelcomeItems.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

ShownModel &ShownModel::operator=(IComponentHolder *newModel) {
    model = newModel;
    const auto *achievement = dynamic_cast<const IAchievementModel *>(newModel);
    // Stays empty for events, which keeps Get from searching for a successor to them.
    achievementId = achievement ? achievement->Id() : "";
    return *this;
}

IComponentHolder *ShownModel::Get() const {
    // Searches only when the held model is gone. A successor is stored, so later calls return it
    // directly; if none has the id, the next call searches again.
    if (!model && !achievementId.empty()) {
        const auto achievements = FindAchievements<IAchievementModel>();
        const auto successor = std::ranges::find(achievements, achievementId, &IAchievementModel::Id);
        model = successor == achievements.end() ? nullptr : *successor;
    }
    return model.Get();
}

WelcomeItem::~WelcomeItem() = default;

void WelcomeItem::OnEnabled() {
    section = FindBinder();
    if (section)
        section->RegisterComponentToBind(*this);
}

void WelcomeItem::OnDisabled() {
    // Uses the binder stored by OnEnabled, so the item leaves the one it joined.
    if (section)
        section->UnregisterComponentToBind(*this);
    section = nullptr;
}

void WelcomeItem::RestoreLook(std::initializer_list<Image *> images, std::initializer_list<Label *> labels) {
    // The first call only records, so it has to come before an event's pictures or texts are set.
    // Later calls restore what was recorded, whatever they are passed.
    if (ownSprites.empty() && ownTexts.empty()) {
        for (Image *image : images)
            if (image)
                ownSprites.emplace_back(image, image->Sprite());
        for (Label *label : labels)
            if (label)
                ownTexts.emplace_back(label, label->Text());
        return;
    }
    for (const auto &[image, sprite] : ownSprites)
        if (image)
            image->SetSprite(sprite.Get());
    for (const auto &[label, text] : ownTexts)
        if (label)
            label->SetText(text);
}

bool WelcomeFeaturedItem::ShowSprite(const Ref<Image> &image, const std::string &key, bool enableOnArrival) {
    const ServiceRef<ISpriteService> sprites;
    const auto load = sprites && !key.empty() ? sprites->TryLoadSprite(key, false) : nullptr;
    // Without an image nothing is shown, but the result still tells whether the key led to a load.
    if (!load || !image)
        return load != nullptr;
    const auto show = [this, image, enableOnArrival, layout = layoutData](const Ref<Sprite> &sprite) {
        // The banner may show another layout by now.
        if (!sprite || !image || layoutData != layout)
            return;
        image->SetSprite(sprite.Get());
        if (enableOnArrival)
            image->SetEnabled(true);
    };
    load->WithValue({this, show});
    return true;
}

void WelcomeFeaturedItem::ShowSpriteOrNothing(const Ref<Image> &image, const std::string &key) {
    const bool isKnown = ShowSprite(image, key);
    // Covers the case without a load, in which ShowSprite leaves the image as it was.
    if (image)
        image->SetEnabled(isKnown);
}

void WelcomeItem::Describe(TypeDescription<WelcomeItem> type) {
    type.Base<AbstractBindableComponent>().Fields<&WelcomeItem::contentRoot>();
}
void WelcomeFeaturedItem::Describe(TypeDescription<WelcomeFeaturedItem> type) { type.Base<WelcomeItem>(); }
DESCRIBED_TYPE(WelcomeItem, "Tarrowby.WelcomeItem")
DESCRIBED_TYPE(WelcomeFeaturedItem, "Tarrowby.WelcomeFeaturedItem")

}
