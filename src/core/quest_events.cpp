/*
 * Hands out the current QuestEvents, or a static one that keeps callers from needing a check.
 */
#include "core/quest_events.h"

QuestEvents::QuestEvents() { instance = this; }
QuestEvents::~QuestEvents() = default;

QuestEvents* QuestEvents::Instance() {
    if (!instance) {
        static QuestEvents unheard;
        instance = &unheard;
    }
    return instance.Get();
}
