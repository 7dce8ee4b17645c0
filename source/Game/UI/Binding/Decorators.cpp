/*
 * Replaces sprites on images and sprite renderers when a validator agrees. Binding a
 * BindableDecorator runs CheckDecorators(), which goes through the definitions in list order and
 * lets each one check and show itself. A condition that no longer holds changes nothing, so the
 * last sprite set stays.
 */
#include "Game/UI/Binding/Decorators.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

bool DecoratorDefinition::CanShow() const {
    return contextualValidator ? contextualValidator->IsDataValid(nullptr) : validator && validator->IsValid();
}

void DecoratorDefinition::Show() const {
    // Both targets are optional and independent, so one definition can change an image and a
    // renderer.
    if (target)
        target->SetSprite(sprite.Get());
    if (spriteRenderer)
        spriteRenderer->SetSprite(sprite.Get());
}

void Decorator::CheckDecorators() {
    for (const DecoratorDefinition &definition : decoratorDefinitions) {
        if (definition.CanShow())
            definition.Show();
    }
}

void BindableDecorator::OnDestroyed() {
    // Null if there was no binder above the object in OnCreated().
    if (componentBinder)
        componentBinder->UnregisterComponentToBind(*this);
}

void DecoratorDefinition::Describe(TypeDescription<DecoratorDefinition> type) {
    using Self = DecoratorDefinition;
    type.Fields<&Self::target, &Self::spriteRenderer, &Self::sprite, &Self::validator, &Self::contextualValidator>();
}
void Decorator::Describe(TypeDescription<Decorator> type) {
    using Self = Decorator;
    type.Base<Component>().Fields<&Self::decoratorDefinitions>().Methods<&Self::CheckDecorators>();
}
void BindableDecorator::Describe(TypeDescription<BindableDecorator> type) {
    type.Base<Decorator>().Interface<Norvex::IBindableComponent>();
}
DESCRIBED_TYPE(Decorator, "Tarrowby.Decorator")
DESCRIBED_TYPE(BindableDecorator, "Tarrowby.BindableDecorator")

}
