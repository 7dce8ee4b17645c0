/*
 * Decides whether a template may load: the base class is asked first, then the validators in order
 * until one disagrees. An empty list agrees.
 */
#include "Game/UI/Templates/FactoryProductDefinition.h"

namespace Tarrowby {

bool ValidatedTemplateDefinition::ShouldLoad() {
    const auto agrees = [](const Ref<Norvex::AssetValidator> &validator) {
        // For a loadable item, ShouldLoad decides and IsValid isn't asked. A null validator
        // disagrees.
        auto *item = dynamic_cast<ILoadableItem *>(validator.Get());
        return item ? item->ShouldLoad() : validator && validator->IsValid();
    };
    return ScriptableTemplateDefinition::ShouldLoad() && std::ranges::all_of(loadValidators, agrees);
}

void ValidatedTemplateDefinition::Describe(TypeDescription<ValidatedTemplateDefinition> type) {
    type.Base<ScriptableTemplateDefinition<std::string>>().Fields<&ValidatedTemplateDefinition::loadValidators>();
}
DESCRIBED_TYPE(ValidatedTemplateDefinition, "Tarrowby.ValidatedTemplateDefinition")

}
