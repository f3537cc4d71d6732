/*
 * Keeps one instance, whose start clears earlier notifications and, if permission is granted,
 * schedules a single reminder.
 */
#include "ui/time_notification.h"

#include "engine/device.h"

namespace game {

void TimeNotification::OnCreated() {
    if (Instance)
        Object().Destroy();
    else
        Instance = *this;
}

void TimeNotification::OnStart() {
    Device::Notifications().CancelAll();
    // The answer may come after this object is gone, so the callback holds a `Ref` and tests it.
    Device::Notifications().AskPermission([self = Ref<TimeNotification>(*this)](bool granted) {
        if (granted && self) self->CreateNotification(self->reminderDelay, "Don't let the robbers get rich!");
    });
}

void TimeNotification::CreateNotification(std::int64_t delay, const std::string &body) {
    constexpr int Reminder = 1;
    Device::Notifications().Schedule(Reminder, "Tarvello 3", body, "bignoticon.png", static_cast<float>(delay));
}

}
