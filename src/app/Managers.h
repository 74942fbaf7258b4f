// The ten lasting objects, which live as long as the app. Each is its class's `Instance`.
#pragma once

// Makes them, in the order in which they need each other.
void InstantiateManagers();
bool AllManagersExist();
