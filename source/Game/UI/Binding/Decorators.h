#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/Utilities/Validators.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/SpriteRenderer.h"

// Other pictures while a condition holds, as for a season or a feature.
namespace Tarrowby {

class DecoratorDefinition {
public:
    virtual ~DecoratorDefinition() = default;

    // Never without a validator. The contextual one comes first, and is asked without a context.
    virtual bool CanShow() const;
    void Show() const;

    static void Describe(TypeDescription<DecoratorDefinition> type);

private:
    Ref<Image> target;
    Ref<SpriteRenderer> spriteRenderer;
    Ref<Sprite> sprite;
    Ref<Norvex::AssetValidator> validator;
    Ref<Norvex::ContextualAssetValidator> contextualValidator;
};

class Decorator : public Component {
public:
    // Shows all that can, so of two for one image the later one is seen.
    void CheckDecorators();

    static void Describe(TypeDescription<Decorator> type);

private:
    std::vector<DecoratorDefinition> decoratorDefinitions;
};

// Checks whenever its screen is bound. The pictures stay.
class BindableDecorator : public Decorator, public Norvex::IBindableComponent {
public:
    void Bind() override { CheckDecorators(); }
    void Unbind() override {}

    static void Describe(TypeDescription<BindableDecorator> type);

protected:
    void OnCreated() override { Register<Norvex::IComponentBinder>(); }
    void OnDestroyed() override;
    template <typename Binder>
    void Register() {
        componentBinder = GetComponentInParent<Binder>();
        if (componentBinder)
            componentBinder->RegisterComponentToBind(*this);
    }

private:
    Ref<Norvex::IComponentBinder> componentBinder;
};

}
