#pragma once

#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/PexlarConsoleLogger.h"
#include "Hostside/Scene/Instantiate.h"

#include <functional>

namespace Hostside {
class TextField;
}

namespace Norvex {

// What stands beside the dialog in templates that ask for more than a button.

// A list of lines, such as the results of a check.
class DialogInfoList final : public Component {
public:
    PexlarConsoleLogger *ConsoleLogger() const { return consoleLogger.Get(); }

    void Init(const std::vector<std::string> &infoStrings);
    // Each with a text "result" and its kind, "resultType".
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

// The texts and choices that a dialog asks for.
class DialogInputHelper final : public Component {
public:
    using SelectHandler = std::function<void(int index, const std::shared_ptr<IconListItem> &item)>;

    // Empties all texts.
    void Refresh() const;
    // Until the dialog closes. A combo box that isn't there is passed over.
    void AddComboSelectHandler(int comboIdx, const SelectHandler &action);
    void OnDialogClose();

    std::vector<Ref<TextField>> inputFields;
    std::vector<Ref<ComboBox>> iconComboboxes;
    // Their rows, which callers show or hide.
    Ref<SceneObject> assettComboBox;
    Ref<SceneObject> templateComboBox;

    static void Describe(TypeDescription<DialogInputHelper> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override { OnDialogClose(); }

private:
    std::vector<std::pair<Ref<ComboBox>, Connection>> handlers;
};

// Shows any template in a dialog.
class DialogTemplateContainer final : public Component {
public:
    // In place of what was there. The copy's component is given back.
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
