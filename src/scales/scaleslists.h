/*
 * Declares the step that adds both scale lists without their forms.
 */
#pragma once

class RecordLists;

void addScalesLists(RecordLists &lists);
