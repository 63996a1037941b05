/*
 * Blends clip values into one node and later gives the node its own values back. RestValue takes
 * hold of a channel and saves what the node had, Accumulate layers the clips' values, and Write
 * fades from the previous pose to the result. Movement, rotation and scale are relative to the
 * rest value, while colour, alpha and flash replace it. The held masks outlast a frame and the
 * driven ones are cleared for each, which is how Write finds channels to release.
 */
#include "platform/animation/animated_part.h"

#include <bit>

#include "platform/graphics/group.h"

namespace engine {

namespace {

constexpr uint16_t Bit(Channel channel) { return static_cast<uint16_t>(1u << static_cast<unsigned>(channel)); }
constexpr size_t Index(Channel channel) { return static_cast<size_t>(channel); }

constexpr bool IsScale(Channel channel) { return channel == Channel::ScaleX || channel == Channel::ScaleY; }

template <class Function>
void ForEach(uint16_t channels, Function function) {
    // The step clears the lowest set bit, so the channels come in rising order: the mask 0b1010
    // gives channels 1 and 3.
    for (unsigned remaining = channels; remaining != 0; remaining &= remaining - 1)
        function(static_cast<Channel>(std::countr_zero(remaining)));
}

}   // namespace

Node* AnimatedPart::Find(Node& animator, const std::string& name) {
    if (name == ".") return &animator;
    Node* found = animator.Child(name);
    return found ? found : animator.FindDescendant(name);
}

void AnimatedPart::Bind(Node& animator) {
    Node* found = Find(animator, name);
    node = found;
    // Kept for IsAttached: once the node hangs under another parent, Write and SetActive leave it
    // alone.
    parent = found ? found->Parent() : nullptr;
    visual = found ? found->Get<Group>() : nullptr;
    if (found && !visual) visual = found->Get<Visual>();
    sprite = found ? found->Get<Sprite>() : nullptr;
    layout = found ? found->Get<Layout>() : nullptr;
}

float AnimatedPart::Read(Channel channel) const {
    if (!node) return 0;
    switch (channel) {
        case Channel::X: return Position().x;
        case Channel::Y: return Position().y;
        case Channel::Rotation: return node->LocalRotation();
        case Channel::ScaleX: return node->LocalScale().x;
        case Channel::ScaleY: return node->LocalScale().y;
        default: break;
    }
    if (!visual) return 0;
    switch (channel) {
        case Channel::Red: return visual->color.red;
        case Channel::Green: return visual->color.green;
        case Channel::Blue: return visual->color.blue;
        case Channel::Alpha: return visual->alpha;
        default: return visual->flash;
    }
}

// Takes hold of the channel and returns the clip value that leaves it unchanged.
float AnimatedPart::RestValue(Channel channel) {
    size_t index = Index(channel);
    bool isRelative = channel < Channel::Red;
    float neutral = IsScale(channel) ? 1 : 0;
    // The node is read only when the channel is first taken. Reading it again while held would
    // mistake the animated value for the rest value.
    if (!(held & Bit(channel))) {
        held |= Bit(channel);
        rest[index] = Read(channel);
        // A fade then starts from the node's present look: an offset of 0, a scale factor of 1, or
        // the colour it already has.
        blended[index] = fadeFrom[index] = isRelative ? neutral : rest[index];
    }
    return isRelative ? neutral : rest[index];
}

void AnimatedPart::Accumulate(Channel channel, float value) {
    float& sum = sampled[Index(channel)];
    // The first value of a frame replaces the stale sum. After that, X values 2 and 3 add up to 5
    // and ScaleX values 2 and 1.5 multiply to 3, while for colour, alpha and flash the later clip
    // wins.
    if (!(driven & Bit(channel)) || channel >= Channel::Red) sum = value;
    else if (IsScale(channel)) sum *= value;
    else sum += value;
    driven |= Bit(channel);
}

void AnimatedPart::Write(float blend) {
    if (held == 0 && heldDiscrete == 0) return;
    // A hidden part has no pose to fade from. If the clip shows it, it begins with the clip's.
    const bool isHidden = node && !node->IsActive();
    ForEach(held, [&](Channel channel) {
        size_t index = Index(channel);
        // A held channel that no clip drove this frame heads back to its rest value, over the same
        // fade.
        float target = driven & Bit(channel) ? sampled[index] : RestValue(channel);
        if (isHidden) fadeFrom[index] = target;
        blended[index] = blend < 1 ? Lerp(fadeFrom[index], target, blend) : target;
    });
    if (IsAttached()) Apply();
    // Channels are let go only after Apply and at full blend, so the fade back to rest is finished
    // first.
    if (blend >= 1) held &= driven;
    // A picture can't be blended, so it goes back in the first frame without SetSprite, even in
    // mid-fade.
    if ((heldDiscrete & SpriteFlag) && !(drivenDiscrete & SpriteFlag)) {
        if (sprite) sprite->SetPicture(restSprite);
        heldDiscrete &= ~SpriteFlag;
    }
}

void AnimatedPart::Apply() const {
    auto has = [&](Channel channel) { return (held & Bit(channel)) != 0; };
    auto sum = [&](Channel channel, float& value) {
        if (has(channel)) value = rest[Index(channel)] + blended[Index(channel)];
    };
    auto product = [&](Channel channel, float& value) {
        if (has(channel)) value = rest[Index(channel)] * blended[Index(channel)];
    };
    auto replace = [&](Channel channel, float& value) {
        if (has(channel)) value = blended[Index(channel)];
    };
    // Skip unchanged values: every write invalidates the world transforms of the subtree.
    Vec2 position = Position(), scale = node->LocalScale();
    float rotation = node->LocalRotation();
    sum(Channel::X, position.x);
    sum(Channel::Y, position.y);
    sum(Channel::Rotation, rotation);
    product(Channel::ScaleX, scale.x);
    product(Channel::ScaleY, scale.y);
    if (position != Position()) layout ? layout->SetOffset(position) : node->SetLocalPosition(position);
    if (rotation != node->LocalRotation()) node->SetLocalRotation(rotation);
    if (scale != node->LocalScale()) node->SetLocalScale(scale);
    if (!visual) return;
    replace(Channel::Red, visual->color.red);
    replace(Channel::Green, visual->color.green);
    replace(Channel::Blue, visual->color.blue);
    replace(Channel::Alpha, visual->alpha);
    replace(Channel::Flash, visual->flash);
}

void AnimatedPart::SetSprite(const std::string& picture) {
    drivenDiscrete |= SpriteFlag;
    if (!sprite) return;
    if (!(heldDiscrete & SpriteFlag)) restSprite = sprite->PictureName();
    heldDiscrete |= SpriteFlag;
    if (sprite->PictureName() != picture) sprite->SetPicture(picture);
}

void AnimatedPart::SetActive(bool value) {
    drivenDiscrete |= ActiveFlag;
    if (!IsAttached()) return;
    if (!(heldDiscrete & ActiveFlag)) restActive = node->IsActive();
    heldDiscrete |= ActiveFlag;
    // The flags are settled before this call, so hooks that it runs find the part in a consistent
    // state.
    node->SetActive(value);
}

void AnimatedPart::RestoreActive() {
    if (!(heldDiscrete & ActiveFlag) || drivenDiscrete & ActiveFlag) return;
    heldDiscrete &= ~ActiveFlag;
    if (IsAttached()) node->SetActive(restActive);
}

}   // namespace engine
