/*
 * Sets the background of the popup before a level. It looks through the active quests for the
 * valid configuration with the highest priority and loads its sprite, or uses the default sprite
 * if there is none. The load ends in a callback, and a counter tells whether that callback still
 * belongs to the latest binding.
 */
#include "Game/Cards/PreLevelImageSetter.h"

#include "Game/EventKit/Quests/IBaseQuestModel.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Without validators this is true.
bool PreLevelImageSetterConfig::IsValid() const {
    return std::ranges::all_of(dataValidators, [](const auto &validator) { return validator->IsValid(); });
}

static const PreLevelImageSetterConfig *FindPreLevelImage() {
    const Norvex::ServiceRef<Norvex::IEventModelManager> events;
    if (!events)
        return nullptr;
    const PreLevelImageSetterConfig *best = nullptr;
    for (const IBaseQuestModel *quest : events->GetEventsByType<IBaseQuestModel>()) {
        const auto *config = quest->IsActive() ? quest->GetComponent<PreLevelImageSetterConfig>() : nullptr;
        // The comparison begins at 0 and accepts equal values. Priorities 0, 5 and 5 choose the
        // third quest, and a single one of -1 chooses none.
        if (config && config->IsValid() && config->priority >= (best ? best->priority : 0))
            best = config;
    }
    return best;
}

void PreLevelImageSetter::Bind() {
    const PreLevelImageSetterConfig *chosen = FindPreLevelImage();
    // The counter rises with each call, also when the default sprite is used. If a load begins as
    // number 1 and Bind runs again, binding is 2 when the sprite arrives, so it is dropped and
    // can't cover the newer picture.
    const auto waitForLoad = [this, asked = ++binding](const Ref<Sprite> &sprite) {
        if (asked == binding)
            background->SetSprite(sprite.Get());
    };
    if (chosen)
        Norvex::Services::Asset()->Load<Sprite>(chosen->preLevelSpriteRef)->WithValue({this, waitForLoad});
    else
        background->SetSprite(defaultSprite.Get());
    // Set in both directions, so a figure hidden for one quest comes back when a later binding
    // finds no quest or one that keeps it.
    if (ruloContainer)
        ruloContainer->SetActive(!chosen || !chosen->removeRuloImage);
}

void PreLevelImageSetterConfig::Describe(TypeDescription<PreLevelImageSetterConfig> type) {
    type.Base<DataAsset>()
        .Fields<&PreLevelImageSetterConfig::preLevelSpriteRef, &PreLevelImageSetterConfig::dataValidators,
                &PreLevelImageSetterConfig::priority, &PreLevelImageSetterConfig::removeRuloImage>();
}
void PreLevelImageSetter::Describe(TypeDescription<PreLevelImageSetter> type) {
    using Self = PreLevelImageSetter;
    type.Base<AbstractBindableComponent>().Fields<&Self::background, &Self::ruloContainer, &Self::defaultSprite>();
}
DESCRIBED_TYPE(PreLevelImageSetterConfig, "UI.Config.PreLevelImageSetterConfig")
DESCRIBED_TYPE(PreLevelImageSetter, "Tarrowby.UI.Components.PreLevelImageSetter")

}
