#pragma once

#include "Foundation/AddOnce.h"
#include "LevelEditor/Board/BaseConfigInspectorController.h"
#include "LevelEditor/Board/Mechanics/ConfigFields.h"

#include <span>
#include <variant>

namespace LevelEditor {

// The base class of the inspectors for configurations that have only a few numbers and switches. A subclass lists these
// settings.
template <typename TConfig>
class FieldListInspectorController : public BaseConfigInspectorController<TConfig, ListViewGenericData> {
public:
    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override {
        BaseConfigInspectorController<TConfig, ListViewGenericData>::Initialize(asset, config, extraParams);
        AddOnce(this->mainListView->OnDataChanged, {this, &FieldListInspectorController::OnFieldChanged});
    }

protected:
    struct Setting {
        std::string_view label;
        std::variant<bool TConfig::*, int32_t TConfig::*> field;
        // The limits for a slider, in the units that are shown. Without limits the number is typed.
        Vector2Int range = {};
        // Whether the number is a level of liquid, which is stored in hundredths of a row.
        bool isLevel = false;
    };
    virtual std::span<const Setting> Settings() const = 0;
    virtual std::string_view TooltipSection() const = 0;
    // The factor that turns the shown number into the stored one.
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
