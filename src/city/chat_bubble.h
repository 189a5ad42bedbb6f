// What the slimes of the city have to say.
#pragma once

#include "engine/object.h"

class Label;

// Some lines of the table ChatBubbles: "chat_bubble_tavern_1" and so on.
struct ChatBubbleData {
    std::string key;
    int count = 0;
};

class ChatBubble : public Component {
public:
    REFLECTED_TYPE(ChatBubble)

    // Rises, writes one line of all these, and is gone after that time.
    void SpawnAnimationChatBubble(const std::vector<ChatBubbleData>& lines, float destroyTime);
    static bool IsAnybodyTalking() { return bool(latest); }

protected:
    void LateUpdate() override; // as large as any text of the interface, and beside its buttons

private:
    Task<> Write(std::string line);

    static inline Ref<ChatBubble> latest;
    vec3 place{0}; // above the one who talks, as he sees it
    Ref<Object> body;
    Ref<Label> chatBubbleLabel;
    float textSpeed = 0.03f; // seconds for a step of so many letters
    int lettersToShow = 1;
};

// Beside a slime: lets it talk now and then, as long as somebody is near enough to read it.
class TalkingDerav : public Component {
public:
    REFLECTED_TYPE(TalkingDerav)

protected:
    void Start() override { StartTask(Talk()); }

private:
    bool IsHeard() const;
    Task<> Talk();

    TemplateRef chatBubbleTemplate;
    vec3 offsetSpawn{0, 1.2f, 0};
    std::string placeTextKey; // of its place ...
    int count = 0;            // ... and how many lines there are
    float minSeconsToSpawnAChatBubble = 2, maxSeconsToSpawnAChatBubble = 5;
    float minSeconsDelayAChatBubble = 4, maxSeconsDelayAChatBubble = 9;
    float earshot = 30; // seen from the slime: a large one is heard further
};
