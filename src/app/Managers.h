// The ten objects that exist for as long as the app runs. Each is the `Instance` of its class.
#pragma once

// Creates the managers in the order of their dependencies.
void InstantiateManagers();
bool AllManagersExist();
