#pragma once

#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/PexlarConsoleLogger.h"
#include "Hostside/Scene/Instantiate.h"

#include <functional>

namespace Hostside {
class TextField;
}

namespace Norvex {

// Components on the object of a dialog, for templates that need more than buttons.

// A list of lines, such as the results of a check.
class DialogInfoList final : public Component {
public:
    PexlarConsoleLogger *ConsoleLogger() const { return consoleLogger.Get(); }

    void Init(const std::vector<std::string> &infoStrings);
    // Shows the text `result` of each line, with the icon for its `resultType`.
    template <typename Result>
        requires requires(const Result &line) {
            { line.resultType } -> std::convertible_to<InfoType>;
        }
    void Init(const std::vector<Result> &results) {
        consoleLogger->Clear();
        for (const Result &line : results)
            consoleLogger->NewLine(line.result, nullptr, line.resultType);
    }

    static void Describe(TypeDescription<DialogInfoList> type);

private:
    Ref<PexlarConsoleLogger> consoleLogger;
};

// The text fields and combo boxes of a dialog.
class DialogInputHelper final : public Component {
public:
    using SelectHandler = std::function<void(int index, const std::shared_ptr<IconListItem> &item)>;

    // Clears all text fields.
    void Refresh() const;
    // Adds a handler until the dialog closes. Does nothing if there is no such combo box.
    void AddComboSelectHandler(int comboIdx, const SelectHandler &action);
    void OnDialogClose();

    std::vector<Ref<TextField>> inputFields;
    std::vector<Ref<ComboBox>> iconComboboxes;
    // Rows of the dialog that hold a combo box each. Callers show or hide them.
    Ref<SceneObject> assettComboBox;
    Ref<SceneObject> templateComboBox;

    static void Describe(TypeDescription<DialogInputHelper> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override { OnDialogClose(); }

private:
    std::vector<std::pair<Ref<ComboBox>, Connection>> handlers;
};

// Shows any template within a dialog.
class DialogTemplateContainer final : public Component {
public:
    // Shows a copy of the model in place of the previous content, and returns the copy.
    template <typename T>
    T *Init(const T *model) {
        KillContainer();
        return Instantiate(model, container.Get());
    }
    void KillContainer() const;

    static void Describe(TypeDescription<DialogTemplateContainer> type);

private:
    Ref<Transform> container;
};

}
