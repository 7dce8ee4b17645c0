/*
 * Keeps a console's lines in a tree view and writes messages to it. LogMessage filters a message
 * by level, finds its parent line and then either overwrites that line or adds one through
 * NewLine. The tree holds all lines, while `lines` holds only those at the top level, for the
 * limit and for copying. Lines that may become parents are also kept in logMessageMap by key, and
 * the latest of them in activateParentLogLine. ShowLine draws a line when the tree binds it, so a
 * changed line must be bound again.
 */
#include "Engine/UI/Desktop/PexlarConsoleLogger.h"

#include "Engine/UI/Desktop/ContextMenu.h"
#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Foundation/Describe.h"
#include "Foundation/Time.h"
#include "Hostside/Canvas/Slider.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Window/MouseCursor.h"

namespace Norvex {

using Kelvane::CommonSdk::LogLevel;

void PexlarConsoleLogger::Describe(TypeDescription<PexlarConsoleLogger> type) {
    using Self = PexlarConsoleLogger;
    type.Base<Component>()
        .Fields<&Self::consoleTextTreeView, &Self::errorIcon, &Self::warningIcon, &Self::successIcon, &Self::logLevel,
                &Self::maxConsoleLines>()
        .Methods<&Self::CopyToClipboard, &Self::Clear>();
}
DESCRIBED_TYPE(PexlarConsoleLogger, "Norvex.PexlarConsoleLogger")

void PexlarConsoleLogger::OnCreated() {
    consoleTextTreeView->ItemDataBinding.Add({this, [this](const TreeItemDataBindingArgs &args) { ShowLine(args); }});
    consoleTextTreeView->ContextClicked.Add({this, [this](int, const Vector2 &place) { OpenMenu(place); }});
}

void PexlarConsoleLogger::OpenMenu(const Vector2 &place) {
    const MenuItem copy{"Copy all", Delegate(this, &PexlarConsoleLogger::CopyToClipboard)};
    const MenuItem clear{"Clear", Delegate(this, &PexlarConsoleLogger::Clear)};
    ContextMenu::Open({copy, clear}, *this, place);
}

void PexlarConsoleLogger::ShowLine(const TreeItemDataBindingArgs &args) const {
    const auto line = TreeView::As<ConsoleLine>(args.item);
    const DesktopStyle::Colors &colors = DesktopStyle::Current().colors;
    // Text and icon are both set in every case, so that a row keeps nothing of a line it showed
    // before.
    args.row.SetText(line->text);
    if (line->type == InfoType::Error)
        args.row.SetIcon(errorIcon.Get(), colors.error);
    else if (line->type == InfoType::Warning)
        args.row.SetIcon(warningIcon.Get(), colors.warning);
    else if (line->type == InfoType::Success)
        args.row.SetIcon(successIcon.Get(), colors.success);
    else
        args.row.SetIcon(nullptr);
}

// --- Lines ---

PexlarConsoleLogger::Line PexlarConsoleLogger::NewLine(std::string val, const Line &parentNode, InfoType infotype) {
    const auto line = std::make_shared<ConsoleLine>(++lastKey, std::move(val), infotype);
    // Must be asked before the line is added, as that changes the scrollbar.
    const bool follows = !HasScrolledAway();
    consoleTextTreeView->AddChild(parentNode, line);
    // Only top-level lines count towards the limit; children don't.
    if (!parentNode) {
        lines.push_back(line);
        DropOldest();
    }
    // Otherwise the new line could be hidden in a collapsed parent.
    if (parentNode)
        consoleTextTreeView->Expand(parentNode);
    if (follows)
        consoleTextTreeView->ScrollIntoView(line);
    return line;
}

PexlarConsoleLogger::Line PexlarConsoleLogger::NewLineTS(std::string_view val, const Line &parentNode,
                                                         InfoType infotype) {
    return NewLine(ToText(DateTime::Now(), "T") + ": " + std::string(val), parentNode, infotype);
}

PexlarConsoleLogger::Line PexlarConsoleLogger::NewLineShortTS(std::string_view val, const Line &parentNode,
                                                              InfoType infotype) {
    return NewLine(ToText(DateTime::Now(), "HH:mm:ss") + ": " + std::string(val), parentNode, infotype);
}

void PexlarConsoleLogger::ChangeLineIcon(const Line &line, InfoType infotype) {
    line->type = infotype;
    // Binds the whole line, so a text changed just before is shown as well. LogMessage relies on
    // this.
    consoleTextTreeView->DataBindItem(line);
}

void PexlarConsoleLogger::ChangeLineText(const Line &line, std::string text) {
    line->text = std::move(text);
    consoleTextTreeView->DataBindItem(line);
}

// Whether the user has scrolled away from the end. The longer the list, the smaller the part of it that counts as the
// end.
bool PexlarConsoleLogger::HasScrolledAway() const {
    const Scrollbar *scrollbar = consoleTextTreeView->VerticalScrollbar();
    if (!scrollbar || !scrollbar->IsActiveAndEnabled())
        return false;
    // Size is the visible part of the list, and a value of 0 is the end. At a size of 0.575, part
    // is 0.5 and the threshold 0.505; at 0.2 or less, the threshold is 0.01, so almost any
    // scrolling stops the following.
    const float part = (scrollbar->Size() - 0.2f) / 0.75f;
    const float threshold = part < 0 ? 0.01f : std::min(part, 1.0f) * 0.99f + 0.01f;
    return scrollbar->Value() >= threshold;
}

void PexlarConsoleLogger::DropOldest() {
    // A limit of 0 or less means no limit.
    while (maxConsoleLines > 0 && int32_t(lines.size()) > maxConsoleLines) {
        consoleTextTreeView->RemoveItem(lines.front());
        lines.pop_front();
    }
    // Removed lines can't be parents of new lines any more.
    while (!logMessageMap.empty() && !consoleTextTreeView->Contains(logMessageMap.begin()->second))
        logMessageMap.erase(logMessageMap.begin());
}

void PexlarConsoleLogger::SetMaxConsoleLines(int32_t count) {
    maxConsoleLines = count;
    DropOldest();
}

void PexlarConsoleLogger::LogMessage(std::string_view message, const LogOptions &options) {
    // A message below the level has no effect at all: it doesn't set or clear a parent either.
    if (options.logLevel < logLevel)
        return;
    // Error and Warn take precedence over success.
    InfoType type = options.success ? InfoType::Success : InfoType::Normal;
    if (options.logLevel == LogLevel::Error)
        type = InfoType::Error;
    else if (options.logLevel == LogLevel::Warn)
        type = InfoType::Warning;
    std::string text(message);
    if (!options.timestampFormat.empty())
        text = ToText(DateTime::Now(), options.timestampFormat) + ": " + text;

    // A known key in parentOverride wins over the active parent; an unknown one falls back to it.
    Line parent = activateParentLogLine;
    if (const auto known = logMessageMap.find(options.parentOverride.value_or(0)); known != logMessageMap.end())
        parent = known->second;
    // The parent may have been dropped by the line limit while it was still held here. The message
    // then counts as having none.
    if (parent && !consoleTextTreeView->Contains(parent))
        parent = nullptr;
    // The overwritten line keeps its key and place, and SetAsParent isn't applied to it. Without a
    // parent to overwrite, the message gets a new line.
    if (options.parentingBehavior & LogParenting::OverwriteParent && parent) {
        parent->text = std::move(text);
        ChangeLineIcon(parent, type);
    } else {
        const bool attaches = options.parentingBehavior & LogParenting::AttachToParent;
        const Line line = NewLine(std::move(text), attaches ? parent : nullptr, type);
        // If this line gets key 7, a later message with parentOverride 7 and AttachToParent goes
        // beneath it, even if another line has become the active parent since.
        if (options.parentingBehavior & LogParenting::SetAsParent) {
            activateParentLogLine = line;
            logMessageMap[line->key] = line;
            options.parentOverride = line->key;
        }
    }
    // Comes last, so that the message that ends a group can still be attached to its parent. Keys
    // in logMessageMap stay valid.
    if (options.parentingBehavior & LogParenting::ClearActiveParent)
        activateParentLogLine = nullptr;
}

void PexlarConsoleLogger::Clear() {
    // Parents must go together with the tree's lines. lastKey keeps counting, so a key that a
    // caller still holds can't match a new line.
    activateParentLogLine = nullptr;
    logMessageMap.clear();
    lines.clear();
    consoleTextTreeView->Clear();
}

// --- Clipboard ---

void PexlarConsoleLogger::CopyToClipboard() { StartRoutine(Copy()); }

Routine PexlarConsoleLogger::Copy() {
    static constexpr size_t many = 10000;
    // Collecting this many lines blocks the frame, so the busy cursor is shown and given one frame
    // to appear first.
    if (lines.size() > many) {
        MouseCursor::Show(CursorShape::Busy);
        co_await NextFrame();
        MouseCursor::Show(CursorShape::Busy);
    }
    std::string text;
    for (const Line &line : lines)
        Collect(line, 0, text);
    Device::SetClipboard(text);
}

// Writes a line and then its children, depth first, with a tab for each level: a child's child
// starts with two tabs. The recursion goes as deep as the tree.
void PexlarConsoleLogger::Collect(const TreeItem &line, int depth, std::string &text) const {
    text.append(size_t(depth), '\t');
    text += TreeView::As<ConsoleLine>(line)->text;
    text += '\n';
    for (const TreeItem &child : consoleTextTreeView->Children(line))
        Collect(child, depth + 1, text);
}

}
