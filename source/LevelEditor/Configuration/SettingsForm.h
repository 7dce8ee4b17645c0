#pragma once

#include "Engine/UI/Desktop/GenericDataField.h"
#include "LevelEditor/Configuration/PexlarAbstractConfig.h"
#include "LevelEditor/Fields/ListViewGenericData.h"

#include <filesystem>

namespace LevelEditor {

// The fields of one tab in the dialog for user settings, with their tooltips from the configuration.
//
//     SettingsForm form(config, list);
//     form.Add("Restore State", settings.restoreState);
//     form.Show();
//
// and when the user is done:
//
//     SettingsForm::Take(*list, "Restore State", settings.restoreState);
class SettingsForm {
public:
    using FieldPtr = std::shared_ptr<Norvex::AbstractGenericDataField>;

    SettingsForm(const PexlarAbstractConfig *config, Ref<ListViewGenericData> list)
        : config(config), list(std::move(list)) {}

    // Adds a field. A list of names after the value gives the field's choices.
    template <typename T, typename... Choices>
    std::shared_ptr<Norvex::GenericDataField<T>> Add(std::string_view label, T value, const Choices &...choices) {
        auto field = std::make_shared<Norvex::GenericDataField<T>>(std::move(value), std::string(label), choices...);
        Add(field);
        return field;
    }
    // The value is a path below the root. A dialog offers the folders there, if the root exists.
    void AddFolder(std::string_view label, std::string value, std::filesystem::path root);
    void Show();

    template <typename T>
    static void Take(const ListViewGenericData &list, std::string_view label, T &setting) {
        for (const FieldPtr &field : *list.DataSource()) {
            const auto *const typed = dynamic_cast<const Norvex::GenericDataField<T> *>(field.get());
            if (typed && field->Label() == label)
                setting = typed->Value;
        }
    }

private:
    void Add(const FieldPtr &field);

    const PexlarAbstractConfig *const config;
    const Ref<ListViewGenericData> list;
    std::vector<FieldPtr> fields;
};

}
