#pragma once

#include "Engine/UI/Binding/Observer.h"

#include <string>
#include <vector>

namespace Hostside {
class Label;
}

namespace Norvex {

// Writes a text anew when it starts, and whenever its model changes.
class AbstractTextUpdater : public Observer {
public:
    static void Describe(TypeDescription<AbstractTextUpdater> type);

protected:
    void OnStart() override;
    void UpdateFromTarget(Observable &observable) override { UpdateText(BuildString(observable)); }
    virtual void UpdateText(const std::string &text) = 0;
    // What the model's described method ToString says; without one, the name of its class.
    virtual std::string BuildString(Observable &observable) const;

    // The format filled with the model's fields or properties of these names. One that is missing is logged.
    std::string FormatMembers(Observable &observable, const std::string &format,
                              const std::vector<std::string> &names) const;
};

namespace Components::UI {

// The base of those that write into a component of the class T.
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

// The same for a text that designers put together from members of the model.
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
    // "{0} of {1}"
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
