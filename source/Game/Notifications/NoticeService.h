#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/UI/Screens/CanvasFactories.h"

namespace Tarrowby {

// Something that the game has to tell the player. Notices can be sorted.
class INotice {
public:
    virtual ~INotice() = default;
    // Below 0 if this notice comes first, above 0 if the other does.
    virtual int32_t CompareTo(const INotice &other) const = 0;
};
using NoticePtr = std::shared_ptr<INotice>;

class INoticeService {
public:
    virtual ~INoticeService() = default;
    virtual void Add(const NoticePtr &notice) = 0;
    // Removes only one of several equal notices.
    virtual void Remove(const NoticePtr &notice) = 0;
};

class NoticeService final : public INoticeService {
public:
    NoticeService() { notices.reserve(16); }
    void Add(const NoticePtr &notice) override { notices.push_back(notice); }
    void Remove(const NoticePtr &notice) override;
    const std::vector<NoticePtr> &Notices() const { return notices; }

    static void Describe(TypeDescription<NoticeService> type);

private:
    std::vector<NoticePtr> notices;
};

struct NoticeEvent : Norvex::IGameEvent {
    void Reset() override { notice = nullptr; }

    NoticePtr notice;
};
struct NoticeAddEvent final : NoticeEvent {};
struct NoticeRemoveEvent final : NoticeEvent {};
struct NoticeConsumeEvent final : NoticeEvent {};

// Binds the service, and creates the canvas for all screens, popups and effects. The canvas is shown once the app is
// initialised.
class NoticeServiceInstaller final : public Norvex::AbstractServiceInstaller<INoticeService, NoticeService> {
public:
    static void Describe(TypeDescription<NoticeServiceInstaller> type);

protected:
    void BindService() override;

private:
    Ref<Norvex::CanvasViewFactory> canvasViewFactory;
    Ref<Norvex::CanvasEffectFactory> canvasEffectFactory;
    Ref<SceneObject> persistentCanvas;
};

}
