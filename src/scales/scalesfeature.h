/*
 * Declares the step that adds both scale lists together with their forms.
 */
#pragma once

class RecordLists;

void addScalesFeature(RecordLists &lists);
