#pragma once

namespace engine {

// Interface for a component that is kept across scenes and follows the changes between them.
class SceneListener {
public:
    virtual ~SceneListener() = default;
    // Called inside Scene::LoadScene. The old scene runs until the end of the frame.
    virtual void OnSceneLoading() = 0;
    // The new scene's components have been created. They start before the next Update.
    virtual void OnSceneLoaded() = 0;
};

}   // namespace engine
