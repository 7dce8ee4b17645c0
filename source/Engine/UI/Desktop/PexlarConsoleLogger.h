#pragma once

#include "Engine/UI/Desktop/LogOptions.h"
#include "Engine/UI/Desktop/TreeView.h"

#include <deque>
#include <map>

namespace Norvex {

// A line of a PexlarConsoleLogger, which can be the parent of other lines.
class ConsoleLine final : public Target {
public:
    ConsoleLine(int32_t key, std::string text, InfoType type) : key(key), text(std::move(text)), type(type) {}

    int32_t Key() const { return key; }
    const std::string &Text() const { return text; }
    InfoType Type() const { return type; }

private:
    friend class PexlarConsoleLogger;

    const int32_t key;
    std::string text;
    InfoType type;
};

// Shows what tools do, as a tree of lines with icons for their kinds. A line about progress can be overwritten until it
// shows the result. The view follows new lines unless the user has scrolled away from the end.
class PexlarConsoleLogger final : public Component {
public:
    using InfoType = Norvex::InfoType;
    using LogParenting = Norvex::LogParenting;
    using LogOptions = Norvex::LogOptions;
    using Line = std::shared_ptr<ConsoleLine>;

    // The largest number of top-level lines; the oldest are removed first. 0 and less mean no limit.
    int32_t MaxConsoleLines() const { return maxConsoleLines; }
    void SetMaxConsoleLines(int32_t count);
    // The lowest level that LogMessage shows.
    Kelvane::CommonSdk::LogLevel LogLevel() const { return logLevel; }
    void SetLogLevel(Kelvane::CommonSdk::LogLevel level) { logLevel = level; }

    Line NewLine(std::string val, const Line &parentNode = nullptr, InfoType infotype = InfoType::Normal);
    // Add a line that begins with the time.
    Line NewLineTS(std::string_view val, const Line &parentNode = nullptr, InfoType infotype = InfoType::Normal);
    Line NewLineShortTS(std::string_view val, const Line &parentNode = nullptr, InfoType infotype = InfoType::Normal);
    void ChangeLineIcon(const Line &line, InfoType infotype);
    void ChangeLineText(const Line &line, std::string text);
    void LogMessage(std::string_view message, const LogOptions &logOptions = {});

    void CopyToClipboard();
    void Clear();

    static void Describe(TypeDescription<PexlarConsoleLogger> type);

protected:
    void OnCreated() override;

private:
    void ShowLine(const TreeItemDataBindingArgs &args) const;
    void OpenMenu(const Vector2 &place);
    bool HasScrolledAway() const;
    void DropOldest();
    void Collect(const TreeItem &line, int depth, std::string &text) const;
    Routine Copy();

    Ref<TreeView> consoleTextTreeView;
    Ref<Sprite> errorIcon;
    Ref<Sprite> warningIcon;
    Ref<Sprite> successIcon;
    Kelvane::CommonSdk::LogLevel logLevel = Kelvane::CommonSdk::LogLevel::Info;
    int32_t maxConsoleLines = -1;

    std::deque<Line> lines;
    Line activateParentLogLine;
    // The lines that can be parents of new lines, by their keys.
    std::map<int32_t, Line> logMessageMap;
    int32_t lastKey = 0;
};

}
