#include "LevelEditor/Configuration/SettingsForm.h"

#include "Engine/UI/Desktop/DesktopFileDialog.h"
#include "Hostside/Canvas/Canvas.h"

namespace LevelEditor {

void SettingsForm::Add(const FieldPtr &field) {
    if (config)
        field->Options.ToolTip =
            config->GetTooltip(PexlarTooltipDB::SectionType::UserSettings, field->Label()).value_or("");
    fields.push_back(field);
}

void SettingsForm::AddFolder(std::string_view label, std::string value, std::filesystem::path root) {
    const std::weak_ptr<Norvex::GenericDataField<std::string>> folder = Add(label, std::move(value));
    Norvex::GenericDataFieldOptions &options = folder.lock()->Options;
    options.DisplayComboOption = true;
    options.OnComboOptionClick = [folder, list = list, root = std::move(root)](const std::string &) {
        const auto field = folder.lock();
        if (!field || !list || !is_directory(root))
            return;
        const auto take = [field, list, root](const std::string &path) {
            if (!std::filesystem::is_directory(path))
                return;
            field->Value = std::filesystem::path(path).lexically_relative(root);
            if (list)
                list->UpdateItems();
        };
        Norvex::DesktopFileDialog::OpenFolder({.root = root, .selected = field->Value, .onChosen = take},
                                              *Canvas::Of(*list)->Root());
    };
}

void SettingsForm::Show() {
    list->SetDataSource(std::make_shared<Norvex::ObservableList<FieldPtr>>(std::move(fields)));
}

}
