#pragma once

#include "LevelEditor/Board/BaseConfigInspectorController.h"
#include "LevelEditor/Board/Mechanics/ConfigFields.h"

#include <span>
#include <variant>

namespace LevelEditor {

// The base of the inspectors for configurations that are a few numbers and switches. A derived one lists them.
template <typename TConfig>
class FieldListInspectorController : public BaseConfigInspectorController<TConfig, ListViewGenericData> {
public:
    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override {
        BaseConfigInspectorController<TConfig, ListViewGenericData>::Initialize(asset, config, extraParams);
        this->mainListView->OnDataChanged.Remove({this, &FieldListInspectorController::OnFieldChanged});
        this->mainListView->OnDataChanged.Add({this, &FieldListInspectorController::OnFieldChanged});
    }

protected:
    struct Setting {
        std::string_view label;
        std::variant<bool TConfig::*, int32_t TConfig::*> field;
        // In the units that are shown. Without any it is typed.
        Vector2Int range = {};
        // It is kept in hundredths.
        bool isLevel = false;
    };
    virtual std::span<const Setting> Settings() const = 0;
    virtual std::string_view TooltipSection() const = 0;
    // How much of what is kept is one of what is shown.
    virtual int32_t UnitOf(const Setting &) const { return 1; }
    virtual Vector2Int RangeOf(const Setting &setting) const { return setting.range; }

    void SetDataSource() override {
        ConfigFields fields(this->boardInspectorConfig.Get(), TooltipSection());
        for (const Setting &setting : Settings()) {
            if (const auto *const flag = std::get_if<bool TConfig::*>(&setting.field)) {
                fields.Add(setting.label, (*this->assetCopy).*(*flag));
                continue;
            }
            const Vector2Int range = RangeOf(setting);
            fields.Add(setting.label, ShownNumber(setting),
                       {.RangeInt = range, .FullRangeSlider = range.x == 0 && range.y > 0});
        }
        fields.Show(*this->mainListView);
    }
    void SyncDataSourceToModel() override {
        for (const Setting &setting : Settings()) {
            if (const auto *const flag = std::get_if<bool TConfig::*>(&setting.field))
                TakeOver(*this->mainListView, setting.label, (*this->assetCopy).*(*flag));
            else if (const int32_t *const shown = ValueIn<int32_t>(*this->mainListView, setting.label))
                (*this->assetCopy).*std::get<int32_t TConfig::*>(setting.field) = *shown * UnitOf(setting);
        }
    }

private:
    int32_t ShownNumber(const Setting &setting) const {
        return (*this->assetCopy).*std::get<int32_t TConfig::*>(setting.field) / UnitOf(setting);
    }
    void OnFieldChanged() {
        std::string place;
        for (const Setting &setting : Settings()) {
            const int32_t *const shown = ValueIn<int32_t>(*this->mainListView, setting.label);
            if (shown && *shown != ShownNumber(setting))
                place = setting.label;
        }
        this->OnDataChanged(place);
    }
};

}
