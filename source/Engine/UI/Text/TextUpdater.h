#pragma once

#include "Engine/UI/Binding/Observer.h"

#include <string>
#include <vector>

namespace Hostside {
class Label;
}

namespace Norvex {

// Updates a text when it starts, and whenever its model changes.
class AbstractTextUpdater : public Observer {
public:
    static void Describe(TypeDescription<AbstractTextUpdater> type);

protected:
    void OnStart() override;
    void UpdateFromTarget(Observable &observable) override { UpdateText(BuildString(observable)); }
    virtual void UpdateText(const std::string &text) = 0;
    // Calls the model's described method ToString. Without one, returns the name of the model's class.
    virtual std::string BuildString(Observable &observable) const;

    // Fills the format with the model's fields or properties of these names. A missing one is logged.
    std::string FormatMembers(Observable &observable, const std::string &format,
                              const std::vector<std::string> &names) const;
};

namespace Components::UI {

// Base class for updaters of a text component of class T.
template <typename T>
class TextUpdater : public AbstractTextUpdater {
public:
    static void Describe(TypeDescription<TextUpdater> type) {
        type.template Base<AbstractTextUpdater>().template Field<&TextUpdater::textComponent>("textComponent");
    }

protected:
    Ref<T> textComponent;
};

}

// Builds the text from a format and members of the model, both set by designers.
template <typename T>
class TextUpdater : public Components::UI::TextUpdater<T> {
public:
    static void Describe(TypeDescription<TextUpdater> type) {
        type.template Base<Components::UI::TextUpdater<T>>()
            .template Field<&TextUpdater::format>("format")
            .template Field<&TextUpdater::fields>("fields");
    }

protected:
    std::string BuildString(Observable &observable) const override {
        return this->FormatMembers(observable, format, fields);
    }

private:
    // Such as "{0} of {1}".
    std::string format;
    std::vector<std::string> fields;
};

class LabelTextUpdater : public TextUpdater<Label> {
public:
    static void Describe(TypeDescription<LabelTextUpdater> type);

protected:
    void UpdateText(const std::string &text) override;
};

}
