#pragma once

#include "Game/UI/Templates/FactoryProductDefinition.h"

#include "Engine/LiveEvents/IEventModel.h"

// What designers tell the welcome screen about each kind of tile and banner: its template, and when it is shown.
namespace Tarrowby {

class IAchievementModel;
struct WelcomeFeaturedItemLayout;

using WelcomeFactoryDefinition = ScriptableTemplateDefinition<std::string>;

template <typename Data>
class AbstractWelcomeFactoryDefinition : public FactoryProductDefinition<Data> {
public:
    // The key of the tile's or banner's template, such as "WELCOME_EVENT_BINGO_CHALLENGE".
    std::string Type() const override { return templateType; }

    static void Describe(TypeDescription<AbstractWelcomeFactoryDefinition> type) {
        type.template Base<FactoryProductDefinition<Data>>()
            .template Field<&AbstractWelcomeFactoryDefinition::templateType>("templateType");
    }

private:
    std::string templateType;
};

class WelcomeEventFactoryDefinition final : public AbstractWelcomeFactoryDefinition<Norvex::IEventModel *> {
public:
    static void Describe(TypeDescription<WelcomeEventFactoryDefinition> type);
};
class WelcomeFeaturedFactoryDefinition final
    : public AbstractWelcomeFactoryDefinition<const WelcomeFeaturedItemLayout *> {
public:
    static void Describe(TypeDescription<WelcomeFeaturedFactoryDefinition> type);
};

// A definition that can check models of every class.
class IWelcomeFactoryDefinition : public Norvex::IDataValidator<Norvex::IComponentHolder *> {};

class WelcomeAchievementFactoryDefinition final : public AbstractWelcomeFactoryDefinition<IAchievementModel *>,
                                                  public IWelcomeFactoryDefinition {
public:
    using AbstractWelcomeFactoryDefinition::IsDataValid;
    // Throws a CastError if the model is no achievement.
    bool IsDataValid(Norvex::IComponentHolder *const &model) override;

    static void Describe(TypeDescription<WelcomeAchievementFactoryDefinition> type);
};

}
