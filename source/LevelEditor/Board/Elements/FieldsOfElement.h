#pragma once

#include "Hostside/Canvas/Layout.h"
#include "LevelEditor/Fields/ListViewGenericData.h"

namespace LevelEditor {

// Shows the fields of an element, and makes the list as high as they need. Without fields the list shows its hint.
inline void ShowFieldsOfElement(ListViewGenericData &list, std::vector<ListViewGenericData::Field> fields) {
    constexpr float rowHeight = 30, frame = 4, heightOfHint = 48;
    if (auto *const layout = list.GetComponent<LayoutElement>()) {
        LayoutLength length = layout->Length(RectTransform::Axis::Vertical);
        length.preferred = fields.empty() ? heightOfHint : rowHeight * float(fields.size()) + frame;
        layout->SetLength(RectTransform::Axis::Vertical, length);
    }
    list.SetDataSource(std::make_shared<ListViewGenericData::Items>(std::move(fields)));
}

}
