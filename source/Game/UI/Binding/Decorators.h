#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/Utilities/Validators.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/SpriteRenderer.h"

// Components that show other pictures while a condition holds, such as for a season or a feature.
namespace Tarrowby {

class DecoratorDefinition {
public:
    virtual ~DecoratorDefinition() = default;

    // Whether the condition holds. If contextualValidator is set, it decides, and gets null as its data; otherwise,
    // validator decides. False if both are null.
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
    // Shows all pictures whose condition holds. If two are for the same image, the later one is seen.
    void CheckDecorators();

    static void Describe(TypeDescription<Decorator> type);

private:
    std::vector<DecoratorDefinition> decoratorDefinitions;
};

// Whenever its screen is bound, shows the pictures whose conditions hold. Unbinding leaves them in place.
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
